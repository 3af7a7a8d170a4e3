import type { Hex } from '@nembra/primitives';
import { errorCodes, isUserRejection } from '@nembra/primitives';
import * as v from 'valibot';
import { messageOf } from '../utils/errors';
import { projectLogger } from '../utils/log';
import { type NetworkRequest, rpcRequest } from '../utils/network';
import { getTransactionHash } from '../utils/typedTransaction';

const HashSchema = v.custom<Hex>((value) => typeof value === 'string' && /^0x[0-9a-fA-F]{64}$/.test(value));

/**
 * Publishes a signed transaction and returns its hash. Throws only when the node has refused it. After a lost or
 * unclear answer the transaction may be published, and if it were reported as failed, the user would pay again.
 */
export async function sendRawTransaction({
  rawTx,
  ...network
}: NetworkRequest & { rawTx: Hex }): Promise<{ hash: Hex; isAcknowledged: boolean }> {
  // The hash is computed here: the chain would not know the transaction under a wrong hash from the node.
  const hash = getTransactionHash(rawTx);
  try {
    await rpcRequest({ ...network, method: 'eth_sendRawTransaction', params: [rawTx], schema: HashSchema });
    return { hash, isAcknowledged: true };
  } catch (error) {
    const isKnown = await isTransactionKnown({ ...network, hash }).catch(() => undefined);
    // The nonce may have been used by this very transaction, in a first attempt whose answer was lost.
    const isUnclear = isKnown === undefined && isAlreadyConfirmedError(error);
    if (isRefusal(error) && !isKnown && !isUnclear) {
      // A node's error may have the code of a user's rejection, which would remove the record of the signed
      // transaction.
      throw isUserRejection(error) ? new Error(messageOf(error)) : error;
    }
    projectLogger('Following a transaction after an unclear answer', hash, error);
    return { hash, isAcknowledged: isKnown ?? false };
  }
}

/** Whether the node has the transaction, waiting or in a block. */
export async function isTransactionKnown({ hash, ...network }: NetworkRequest & { hash: Hex }): Promise<boolean> {
  const schema = v.nullish(v.looseObject({}));
  return Boolean(await rpcRequest({ ...network, method: 'eth_getTransactionByHash', params: [hash], schema }));
}

const ALREADY_KNOWN = /already (known|imported|exists)|known transaction|in (the )?(mem)?pool/i;
const REFUSALS =
  /insufficient funds|underpriced|nonce too (low|high)|intrinsic gas|exceeds block gas limit|refused the request|blocked/i;

// These errors come from the connection or from a faulty node, and say nothing about the transaction.
const CODES_OF_NO_ANSWER: readonly unknown[] = [
  errorCodes.rpc.internal,
  errorCodes.rpc.resourceUnavailable,
  errorCodes.rpc.limitExceeded,
  errorCodes.rpc.parse,
];

function isRefusal(error: unknown): boolean {
  const { code } = error as { code?: unknown };
  const message = messageOf(error);
  if (typeof code !== 'number' || ALREADY_KNOWN.test(message)) return false;
  return !CODES_OF_NO_ANSWER.includes(code) || REFUSALS.test(message);
}

/** Another transaction of the account, perhaps from another device, has the same nonce. */
export function isNonceTakenError(error: unknown): boolean {
  return /replacement|could not replace/i.test(messageOf(error)) || isAlreadyConfirmedError(error);
}

/** The nonce is used, so the transaction that was to be replaced is in a block. */
export function isAlreadyConfirmedError(error: unknown): boolean {
  return /nonce too low|nonce has already been used|already confirmed/i.test(messageOf(error));
}
