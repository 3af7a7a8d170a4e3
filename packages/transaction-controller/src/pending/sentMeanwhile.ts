import { wait, withTimeLimit } from '@nembra/controller-host';
import { type Hex, isSameHex, QuantitySchema, readAmount, toHex } from '@nembra/primitives';
import * as v from 'valibot';
import { NoLongerDueError } from '../NoLongerDueError';
import type { TransactionParams } from '../types';
import { projectLogger } from '../utils/log';
import { HexSchema, type NetworkRequest, rpcRequest } from '../utils/network';
import { getConfirmedNonce, getNonceAt, getPendingNonce } from './receipts';

/** What an account had sent to a chain when its owner was asked. Plain data, for the disk. */
export type SentNote = { block: Hex; nonce: number };

/** What the owner is asked to send: an equal call is the same payment. */
export type AskedCall = Pick<TransactionParams, 'to' | 'data' | 'value'>;

type Account = NetworkRequest & { address: Hex };

const LOOK_EVERY_MS = 2_000;
const BLOCK_WAIT_MS = 60_000;
const NOTE_LIMIT_MS = 5_000;
/** Whatever a node says it has of the account. Each is looked for by itself. */
const MOST_LOOKED_FOR = 20;

/** The account has sent something from another device, of which the chain does not tell yet what it is. */
export class UnknownPaymentError extends Error {
  override readonly name = 'UnknownPaymentError';
}

/** Nothing where the node does not tell. */
export async function noteSent(account: Account): Promise<SentNote | undefined> {
  try {
    const reading = Promise.all([getNewestBlock(account), getPendingNonce(account)]);
    const [block, nonce] = await withTimeLimit(reading, NOTE_LIMIT_MS, () => {
      throw new Error('The node is too slow');
    });
    return { block, nonce };
  } catch (error) {
    projectLogger('No note of what the account has sent', error);
    return undefined;
  }
}

/**
 * Fails with a `NoLongerDueError` when another device with the account has sent one of the calls since the note. What still
 * waits for its block is awaited: until then only its nonce is known.
 */
export async function checkNotSentSince(
  { block, nonce: firstNonce }: SentNote,
  { calls, isOwnNonce, ...account }: Account & { calls: readonly AskedCall[]; isOwnNonce(nonce: number): boolean },
): Promise<void> {
  const sentNonce = await getPendingNonce(account);
  const count = Math.min(Math.max(0, sentNonce - firstNonce), MOST_LOOKED_FOR);
  const nonces = Array.from({ length: count }, (_, index) => sentNonce - 1 - index);
  const othersNonces = nonces.filter((nonce) => !isOwnNonce(nonce));
  const [newest] = othersNonces;
  if (newest === undefined) return;
  try {
    await waitUntilMined(newest, account);
    for (const nonce of othersNonces) {
      const sent = await findSent(nonce, block, account);
      if (sent && calls.some((call) => isSameCall(call, sent))) throw new NoLongerDueError('paid');
    }
  } catch (error) {
    if (error instanceof NoLongerDueError) throw error;
    throw new UnknownPaymentError('The account has sent something else meanwhile', { cause: error });
  }
}

async function waitUntilMined(nonce: number, account: Account): Promise<void> {
  for (let waitedMs = 0; (await getConfirmedNonce(account)) <= nonce; waitedMs += LOOK_EVERY_MS) {
    if (waitedMs >= BLOCK_WAIT_MS) throw new Error('No block has taken it yet');
    await wait(LOOK_EVERY_MS);
  }
}

const BlockSchema = v.object({
  transactions: v.array(
    v.object({
      from: HexSchema,
      to: v.nullish(HexSchema),
      nonce: QuantitySchema,
      value: QuantitySchema,
      input: HexSchema,
    }),
  ),
});
type SentTransaction = v.InferOutput<typeof BlockSchema>['transactions'][number];

/** Halves the blocks since the note until the one is left in which the nonce was used. Authorizations use nonces too. */
async function findSent(nonce: number, after: Hex, account: Account): Promise<SentTransaction | undefined> {
  let [before, found] = [Number(after), Number(await getNewestBlock(account))];
  while (found - before > 1) {
    const middle = Math.floor((before + found) / 2);
    if ((await getNonceAt({ ...account, block: toHex(middle) })) > nonce) found = middle;
    else before = middle;
  }
  const { address, ...network } = account;
  const params = [toHex(found), true];
  const { transactions } = await rpcRequest({
    ...network,
    method: 'eth_getBlockByNumber',
    params,
    schema: BlockSchema,
  });
  return transactions.find((one) => isSameHex(one.from, address) && Number(one.nonce) === nonce);
}

const getNewestBlock = ({ messenger, networkClientId }: Account): Promise<Hex> =>
  rpcRequest({ messenger, networkClientId, method: 'eth_blockNumber', params: [], schema: QuantitySchema });

const isSameCall = ({ data, to, value }: AskedCall, sent: SentTransaction): boolean =>
  isSameHex(to ?? '0x', sent.to ?? '0x') &&
  isSameHex(data ?? '0x', sent.input) &&
  (readAmount(value ?? '0x0') ?? 0n) === readAmount(sent.value);
