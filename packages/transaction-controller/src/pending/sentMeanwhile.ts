import { wait, withTimeLimit } from '@nembra/controller-host';
import { type Hex, isSameHex, QuantitySchema, readAmount, toHex } from '@nembra/primitives';
import * as v from 'valibot';
import { NoLongerDueError } from '../NoLongerDueError';
import type { TransactionParams } from '../types';
import { projectLogger } from '../utils/log';
import { HexSchema, type NetworkRequest, rpcRequest } from '../utils/network';
import { getConfirmedNonce, getNonceAt, getPendingNonce } from './receipts';

/** The chain's newest block and the account's next nonce when its owner was asked. Plain data, since it is stored. */
export type SentNote = { block: Hex; nonce: number };

/** The call that the owner is asked to approve: an equal call is the same payment. */
export type AskedCall = Pick<TransactionParams, 'to' | 'data' | 'value'>;

type Account = NetworkRequest & { address: Hex };
type OwnAccount = Account & { isOwnNonce(nonce: number): boolean };

const LOOK_EVERY_MS = 2_000;
const BLOCK_WAIT_MS = 60_000;
const NOTE_LIMIT_MS = 5_000;
/** Limits the search, since a node could name any nonce and each one is searched for by itself. */
const MOST_LOOKED_FOR = 20;

/** Returns undefined when the node does not answer. */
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
 * Throws a `NoLongerDueError` when another device with the account has sent one of the calls since the note, or a
 * transaction whose content the chain does not reveal. Waits for pending transactions to be mined: until then only
 * their nonces are known. Returns the first unused nonce.
 */
export async function checkNotSentSince(
  { block, nonce: firstNonce }: SentNote,
  { calls, isOwnNonce, ...account }: OwnAccount & { calls: readonly AskedCall[] },
): Promise<number> {
  const { othersNonces, sentNonce } = await waitForOthers(firstNonce, { isOwnNonce, ...account });
  for (const nonce of othersNonces) {
    const sent = await findSent(nonce, block, account);
    if (sent && calls.some((call) => isSameCall(call, sent))) throw new NoLongerDueError('paid');
  }
  return sentNonce;
}

/**
 * Waits until the other devices' transactions from the given nonce on are mined. Returns their nonces, the newest
 * first, and the first unused nonce.
 */
export async function waitForOthers(
  firstNonce: number,
  { isOwnNonce, onStuck, ...account }: OwnAccount & { onStuck?(sentNonce: number): void },
): Promise<{ othersNonces: readonly number[]; sentNonce: number }> {
  const sentNonce = await getPendingNonce(account);
  const count = Math.min(Math.max(0, sentNonce - firstNonce), MOST_LOOKED_FOR);
  const nonces = Array.from({ length: count }, (_, index) => sentNonce - 1 - index);
  const othersNonces = nonces.filter((nonce) => !isOwnNonce(nonce));
  const [newest] = othersNonces;
  if (newest !== undefined && !(await isMinedInTime(newest, account))) {
    onStuck?.(sentNonce);
    throw new NoLongerDueError('doubtful');
  }
  return { othersNonces, sentNonce };
}

async function isMinedInTime(nonce: number, account: Account): Promise<boolean> {
  for (let waitedMs = 0; (await getConfirmedNonce(account)) <= nonce; waitedMs += LOOK_EVERY_MS) {
    if (waitedMs >= BLOCK_WAIT_MS) return false;
    await wait(LOOK_EVERY_MS);
  }
  return true;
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

/**
 * What another device has sent with a nonce after a block. Undefined for an authorization, which uses a nonce too.
 * Throws a `NoLongerDueError` if the node cannot tell, for example because it keeps no old states.
 */
export async function findSent(nonce: number, after: Hex, account: Account): Promise<AskedCall | undefined> {
  try {
    return await searchSent(nonce, after, account);
  } catch (error) {
    projectLogger('The node does not tell what another device has sent', error);
    throw new NoLongerDueError('doubtful');
  }
}

/** Finds the block in which the nonce was used by binary search. */
async function searchSent(nonce: number, after: Hex, account: Account): Promise<AskedCall | undefined> {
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
  const sent = transactions.find((one) => isSameHex(one.from, address) && Number(one.nonce) === nonce);
  return sent && { to: sent.to ?? undefined, data: sent.input, value: sent.value };
}

const getNewestBlock = ({ messenger, networkClientId }: Account): Promise<Hex> =>
  rpcRequest({ messenger, networkClientId, method: 'eth_blockNumber', params: [], schema: QuantitySchema });

/** Missing and empty fields are equal. */
export const isSameCall = (one: AskedCall, other: AskedCall): boolean =>
  isSameHex(one.to ?? '0x', other.to ?? '0x') &&
  isSameHex(one.data || '0x', other.data || '0x') &&
  (readAmount(one.value ?? '0x0') ?? 0n) === (readAmount(other.value ?? '0x0') ?? 0n);
