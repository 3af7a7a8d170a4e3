/*
 * Plays a security service whose state lives in memory and is shared by the scenarios built with
 * `answer`. A check starts with init, which hands out an id, and is then polled at result until a
 * verdict comes. A claim starts with a generated message, which the account signs and sends back
 * with the claim. Claims and logs are kept in order of arrival.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { type Address, type Hex, isAddress, isHex, recoverMessageAddress } from 'viem';
import { type Answer, type Backend, notFound, type Respond, type Surroundings } from '../backend';
import { readInput } from '../readInput';
import { endpoints, type Route } from '../route';

/**
 * Without strict mode viem skips the checksum, so an address passes in any mix of upper and lower
 * case.
 */
const AddressText = v.custom<Address>((value) => typeof value === 'string' && isAddress(value, { strict: false }));
const MessageSchema = v.object({ chainId: v.number(), walletAddress: AddressText });
const ClaimSchema = v.object({
  chainId: v.string(),
  email: v.string(),
  impactedWalletAddress: AddressText,
  impactedTxHash: v.string(),
  reimbursementWalletAddress: AddressText,
  description: v.string(),
  signature: v.custom<Hex>(isHex),
});

/** How many requests for a verdict come too early. */
const ASKED_IN_VAIN = 1;

/**
 * The security service Corvel: judges transactions and signatures at /<kind>/coverage/init and /result, and logs them
 * at /<kind>/log. Takes insurance claims below /claims-api, signed by the account with the loss.
 */
export function createCorvel({ now }: Surroundings) {
  // Maps each coverage id to the number of times its result has been asked for.
  const checks = new Map<string, number>();
  const logs: unknown[] = [];
  const claims: object[] = [];
  // Keyed by the lower-case account. Asking for another message replaces the earlier one, and a
  // signature over the earlier one then no longer matches.
  const messages = new Map<string, string>();

  const takeClaim: Route = async ({ body }) => {
    const claim = readInput(ClaimSchema, body);
    const address = claim.impactedWalletAddress.toLowerCase();
    const message = messages.get(address) ?? '';
    const signer = await recoverMessageAddress({ message, signature: claim.signature });
    // Recovery yields some address for a wrong signature too, so the comparison decides. Both
    // sides are in lower case because viem returns the checksummed form.
    if (signer.toLowerCase() !== address) return refuse(401, 'The signature is not by the account');
    const time = new Date(now()).toISOString();
    // The number is taken before the push, so the first claim becomes C1 and the second C2.
    const record = { ...claim, id: randomUUID(), shortId: `C${claims.length + 1}`, status: 'submitted' };
    claims.push({ ...record, createdAt: time, updatedAt: time });
    return { status: 201, body: claims.at(-1) };
  };
  // `changes` is spread last, so a route given there replaces the standard one with the same key.
  const answer = (status: string, changes: Record<string, Route> = {}): Respond =>
    endpoints({
      'POST /:kind/coverage/init': () => {
        const coverageId = randomUUID();
        checks.set(coverageId, 0);
        return { body: { coverageId } };
      },
      'POST /:kind/coverage/result': ({ body }) => {
        const { coverageId } = readInput(v.object({ coverageId: v.string() }), body);
        const asked = checks.get(coverageId);
        if (asked === undefined) return refuse(404, 'Unknown coverage id');
        checks.set(coverageId, asked + 1);
        // The first request reads 0, which is below 1, and gets 425 with pending; the second reads
        // 1 and gets the scenario's verdict.
        return asked < ASKED_IN_VAIN ? { status: 425, body: { status: 'pending' } } : { body: { status } };
      },
      'POST /:kind/log': ({ body }) => {
        logs.push(body);
        return { body: {} };
      },
      'GET /claims-api/configurations': () => ({ body: { validSubmissionWindowDays: 21, networks: [1, 56, 8453] } }),
      'GET /claims-api/claims': () => ({ body: claims }),
      'POST /claims-api/signature/generateMessage': ({ body }) => {
        const { walletAddress } = readInput(MessageSchema, body);
        const nonce = randomUUID();
        const message = `I claim a reimbursement for ${walletAddress}.\nNonce: ${nonce}`;
        messages.set(walletAddress.toLowerCase(), message);
        return { body: { message, nonce } };
      },
      'POST /claims-api/claims': takeClaim,
      ...changes,
    });
  return {
    scenarios: {
      normal: answer('covered'),
      empty: answer('unknown'),
      wrong: () => ({ body: { coverageId: 7, status: null } }),
      malicious: answer('malicious'),
      unavailable: () => notFound,
    },
  } satisfies Backend;
}

const refuse = (status: number, message: string): Answer => ({ status, body: { message } });
