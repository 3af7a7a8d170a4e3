/*
 * Signs one typed message from a quote and posts the signature to the provider. The endpoint and
 * the message are checked first, and only then is the keyring asked, because a signature cannot be
 * taken back. Failures after signing come in two kinds: a plain Error says that the payment was
 * refused, and a LostAnswerError says that the signature may still be used. handOver in submit.ts
 * depends on that difference, so a new failure path has to choose between them.
 */
import { createModuleLogger, fetchAndRead, HttpError } from '@nembra/controller-host';
import { type Hex, isObject, toErrorMessage } from '@nembra/primitives';
import type { TransactionPayControllerMessenger } from '../../types';
import { isExchangeRefusal } from '../../utils/isExchangeRefusal';
import { projectLogger } from '../../utils/log';
import { splitSignature } from '../../utils/splitSignature';
import { checkSignature, type SignatureTerms } from './checkSignature';
import type { ServerSignatureStep } from './serverApi';

const log = createModuleLogger(projectLogger, 'server-submit');
const TIMEOUT_MS = 20_000;

/**
 * Signs the message of a step and posts it to the step's endpoint. Throws before signing if the endpoint is unknown.
 */
export async function submitSignatureStep(
  { post, sign }: ServerSignatureStep,
  terms: SignatureTerms,
  messenger: TransactionPayControllerMessenger,
  allowedOrigins: readonly string[],
): Promise<void> {
  const { domain, primaryType, types, value: message } = sign;
  // The parsed URL is kept and used for the post, so the place that was checked is the place that
  // gets the signature.
  const endpoint = readEndpoint(post.endpoint, allowedOrigins);
  checkSignature(sign, terms);
  // The derived domain type is spread last, so it replaces an EIP712Domain that the provider may
  // have put in its types.
  const data = { domain, types: { ...types, EIP712Domain: deriveEIP712DomainType(domain) }, primaryType, message };
  log('Signing typed data for signature step', { primaryType });
  const signature = await messenger.call(
    'KeyringController:signTypedMessage',
    { from: terms.request.from, data: JSON.stringify(data) },
    'V4',
  );
  try {
    await postSignatureStepResult(endpoint, post.method, post.body, signature as Hex, post.signatureFormat);
  } catch (error) {
    // Whatever the answer, the provider can use a permit until it expires. The exchange's answer is reliable.
    if (terms.request.isHyperliquidSource || error instanceof LostAnswerError) throw error;
    throw new LostAnswerError(toErrorMessage(error));
  }
}

/** It is unknown whether the provider accepted the signature. */
export class LostAnswerError extends Error {
  override readonly name = 'LostAnswerError';
}

/** A signature can move money, so it is sent only to the origins that the build allows. */
function readEndpoint(text: string, allowedOrigins: readonly string[]): URL {
  // An origin is scheme, host and port together, so the allowed host over plain http does not
  // match. A user name in the URL is not part of the origin and needs its own test.
  const endpoint = URL.canParse(text) ? new URL(text) : undefined;
  if (!endpoint || endpoint.username || !allowedOrigins.includes(endpoint.origin)) {
    throw new Error('The provider wants a signature sent to an unknown place');
  }
  return endpoint;
}

/**
 * The order is part of the EIP-712 type hash. Reordering the entries would change the signed
 * digest, and contracts would reject the signature.
 */
const DOMAIN_FIELDS = [
  { name: 'name', type: 'string' },
  { name: 'version', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
  { name: 'salt', type: 'bytes32' },
];

/**
 * A domain with name, chainId and verifyingContract gives those three entries in that order;
 * declaring an absent field would change the hash.
 */
export const deriveEIP712DomainType = (domain: Record<string, unknown>) =>
  DOMAIN_FIELDS.filter(({ name }) => domain[name] !== undefined);

export async function postSignatureStepResult(
  endpoint: URL,
  method: string,
  body: Record<string, unknown>,
  signature: Hex,
  signatureFormat: string,
): Promise<void> {
  // A copy, so that adding the signature does not alter the caller's URL. Setting the parameter
  // keeps the rest of the query, such as order=7.
  const url = new URL(endpoint);
  const isInQuery = signatureFormat === 'queryParam';
  if (isInQuery) url.searchParams.set('signature', signature);
  const sent = isInQuery ? body : { ...body, signature: splitSignature(signature) };
  log('Posting signature step result', { host: url.host, path: url.pathname, signatureFormat });
  let answer: unknown;
  try {
    answer = await fetchAndRead(
      url.href,
      {
        method,
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(sent),
        timeoutMs: TIMEOUT_MS,
      },
      async (response) => {
        if (!response.ok) throw new HttpError(response.status, String(response.status));
        // A body that is no JSON becomes undefined and does not throw, so the format check below
        // decides what it means.
        return response.json().catch(() => undefined);
      },
    );
  } catch (error) {
    const message = `Signature step POST failed: ${toErrorMessage(error)}`;
    // A 400 is a refusal. A 503, a time-out or a broken connection leaves open whether the
    // signature was processed.
    const isRefused = error instanceof HttpError && error.httpStatus < 500;
    throw isRefused ? new Error(message) : new LostAnswerError(message);
  }
  log('Signature step POST response');
  // For other formats a successful HTTP status is enough. With 'rsv' the body must also say 'ok',
  // as a refusal can arrive with status 200.
  if (signatureFormat !== 'rsv') return;
  if (isObject(answer) && answer.status === 'ok') return;
  // JSON.stringify returns undefined for an unreadable answer, hence the optional call; the
  // message then ends in "undefined".
  const words = JSON.stringify(answer)?.slice(0, 300);
  if (isExchangeRefusal(answer)) throw new Error(`Signature step rejected by server: ${words}`);
  throw new LostAnswerError(`Signature step without a usable answer: ${words}`);
}
