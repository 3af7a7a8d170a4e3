import type { Hex } from '@nembra/primitives';
import { errorCodes, isUserRejection } from '@nembra/primitives';
import * as v from 'valibot';
import { messageOf } from '../utils/errors';
import { projectLogger } from '../utils/log';
import { type NetworkRequest, rpcRequest } from '../utils/network';
import { getTransactionHash } from '../utils/typedTransaction';

const HashSchema = v.custom<Hex>((value) => typeof value === 'string' && /^0x[0-9a-fA-F]{64}$/.test(value));

/**
 * Hands a signed transaction to the chain and gives its hash. It fails only when the node has refused it. After a lost
 * or unclear answer the transaction may be on its way, and whoever called it failed would have the user pay again.
 */
export async function sendRawTransaction({
  rawTx,
  ...network
}: NetworkRequest & { rawTx: Hex }): Promise<{ hash: Hex; isAcknowledged: boolean }> {
  // Under another one, which a node may answer with, the chain does not know the transaction.
  const hash = getTransactionHash(rawTx);
  try {
    await rpcRequest({ ...network, method: 'eth_sendRawTransaction', params: [rawTx], schema: HashSchema });
    return { hash, isAcknowledged: true };
  } catch (error) {
    const isKnown = await isTransactionKnown({ ...network, hash }).catch(() => undefined);
    // A taken nonce may have been taken by this very transaction, at a first try whose answer was lost.
    const isUnclear = isKnown === undefined && isAlreadyConfirmedError(error);
    if (isRefusal(error) && !isKnown && !isUnclear) {
      // A node has no user who could say no: the record of what was signed would vanish.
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

// These come from the line to the node, or from a node that has lost its way, and say nothing of the transaction.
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

/** Another transaction of the account, perhaps from another device, is in the way of this one. */
export function isNonceTakenError(error: unknown): boolean {
  return /replacement|could not replace/i.test(messageOf(error)) || isAlreadyConfirmedError(error);
}

/** The nonce is taken, so that what was to be replaced is in a block. */
export function isAlreadyConfirmedError(error: unknown): boolean {
  return /nonce too low|nonce has already been used|already confirmed/i.test(messageOf(error));
}
