import { withTimeLimit } from '@nembra/controller-host';
import { findBlockAt, readMovements } from '@nembra/network-controller';
import { type Hex, isNativeAddress, isSameHex, readAmount } from '@nembra/primitives';
import { sumBatchCoins } from '../eip7702/batchData';
import { NoLongerDueError } from '../NoLongerDueError';
import type { TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getNetworkClient, type NetworkRequest } from '../utils/network';
import { getConfirmedNonce, getNonceAt } from './receipts';
import { type AskedCall, findSent, waitForOthers } from './sentMeanwhile';

/**
 * An amount that is about to be spent. It is compared because two devices encode the same payment differently, for
 * example with two quotes.
 */
export type Spending = {
  account: Hex;
  chainId: Hex;
  /** The zero address stands for the chain's coin. */
  token: Hex;
  /** In smallest units. */
  amount: bigint;
  /** The highest difference between two quotes for one payment. */
  tolerancePercent: bigint;
  /** When the user was asked, in milliseconds since 1970. */
  since: number;
  /** Amounts that this phone has spent since without a transaction record. */
  ownAmounts?: readonly bigint[];
};

/** Where a search begins: the newest block when the user was asked, and the first nonce that was free then. */
type SpendingStart = { after: Hex; firstNonce: number };
/** By chain and account: the start for the latest request. */
export type SpendingStarts = Map<string, { since: number; start: Promise<SpendingStart> }>;

/** The limit of each of the two reads, since the user waits after the approval. */
const READING_LIMIT_MS = 5_000;
/** After this time an answer that was awaited since before the approval may be lost. */
const LOST_AFTER_MS = 1_000;
/** Block times are in whole seconds. */
const SAME_MOMENT_MS = 1_000;

type Context = NetworkRequest & {
  findRelayed(after: Hex): Promise<readonly AskedCall[]>;
  isOwnNonce(nonce: number): boolean;
  starts: SpendingStarts;
  /**
   * By chain and account: the highest nonce of another device that did not get into a block in time and was reported
   * to the user.
   */
  toldNonces: Map<string, number>;
  transactions: readonly TransactionMeta[];
};

/**
 * Throws a `NoLongerDueError` when another device has spent about the same amount since the user was asked. It may or
 * may not be the same payment, so the user decides. If the node does not answer, the payment goes on.
 */
export async function checkNotSpentSince(spending: Spending, context: Context): Promise<void> {
  let spent: readonly bigint[] = [];
  try {
    spent = await readSpent(spending, context);
  } catch (error) {
    if (error instanceof NoLongerDueError) throw error;
    projectLogger('The node does not tell what other devices have spent', error);
  }
  checkSpent({ ...spending, spent });
}

/**
 * Finds the block and nonce where `checkNotSpentSince` has to begin. Call it while the approval is open, so that less
 * is left to read afterwards.
 */
export function findSpendingStart(
  { account, since }: Pick<Spending, 'account' | 'since'>,
  { starts, ...network }: NetworkRequest & Pick<Context, 'starts'>,
): Promise<SpendingStart> {
  const place = `${network.networkClientId}|${account.toLowerCase()}`;
  const last = starts.get(place);
  if (last && Math.abs(last.since - since) < SAME_MOMENT_MS) return last.start;
  const start = searchStart({ account, since }, network);
  const question = { since, start };
  starts.set(place, question);
  // The next check asks the node again.
  start.catch(() => starts.get(place) === question && starts.delete(place));
  return start;
}

async function searchStart(
  { account, since }: Pick<Spending, 'account' | 'since'>,
  network: NetworkRequest,
): Promise<SpendingStart> {
  const after = await findBlockAt(getNetworkClient(network).provider, since);
  const sender = { ...network, address: account };
  const firstNonce = await getNonceAt({ ...sender, block: after }).catch((error) => {
    // Without old states a node shows sent coins only while they are pending, and sent tokens in its logs.
    projectLogger('The node has forgotten what the account had sent', error);
    return getConfirmedNonce(sender);
  });
  return { after, firstNonce };
}

const inTime = <Result>(reading: Promise<Result>): Promise<Result> =>
  withTimeLimit(reading, READING_LIMIT_MS, () => {
    throw new Error('The node is too slow');
  });

/** The amounts that left the account in transactions of other devices. */
async function readSpent(
  { account, since, token }: Spending,
  { findRelayed, isOwnNonce, starts, toldNonces, transactions, ...network }: Context,
): Promise<bigint[]> {
  const { provider } = getNetworkClient(network);
  const sender = { ...network, address: account };
  const isCoin = isNativeAddress(token);
  const isOwn = (txHash: string) =>
    transactions.some(({ hash, nembraPay, relay }) =>
      [hash, nembraPay?.sourceHash, ...(relay?.hashes ?? [])].some((own) => isSameHex(own, txHash)),
    );
  /** Coins and tokens can both leave through calls that the account has only signed and a relay sends. */
  const readAmounts = async (after: Hex): Promise<bigint[]> => {
    if (isCoin) return (await findRelayed(after)).map((call) => sumCoins(call, account));
    const amounts = new Map<string, bigint>();
    for (const { amount, txHash } of await readMovements({ account, provider, token }, 'sent', after)) {
      if (!isOwn(txHash)) amounts.set(txHash, (amounts.get(txHash) ?? 0n) + amount);
    }
    return [...amounts.values()];
  };
  const prepared = findSpendingStart({ account, since }, { ...network, starts });
  const { after, firstNonce } = await inTime(
    withTimeLimit(prepared, LOST_AFTER_MS, () => searchStart({ account, since }, network)),
  );
  // A transaction with too low a fee can stay pending for days, and must not stop every payment meanwhile.
  const place = `${network.networkClientId}|${account.toLowerCase()}`;
  const toldNonce = toldNonces.get(place) ?? 0;
  const waiting = waitForOthers(firstNonce, {
    ...sender,
    isOwnNonce: (nonce) => nonce < toldNonce || isOwnNonce(nonce),
    onStuck: (sentNonce) => toldNonces.set(place, sentNonce),
  });
  const [amounts, { othersNonces }] = await Promise.all([inTime(readAmounts(after)), waiting]);
  if (othersNonces.length === 0) return amounts;
  if (!isCoin) return readAmounts(after);
  const sent = await Promise.all(othersNonces.map((nonce) => findSent(nonce, after, sender)));
  return [...sent.map((call) => (call ? sumCoins(call, account) : 0n)), ...(await readAmounts(after))];
}

/** An upgraded account's transaction to itself spends only what its calls send to others. */
const sumCoins = ({ data, to, value }: AskedCall, account: Hex): bigint =>
  isSameHex(to, account) ? sumBatchCoins(data ?? '0x') : (readAmount(value ?? '0x0') ?? 0n);

/** Like `checkNotSpentSince`, for amounts that the caller has read itself. */
export function checkSpent({
  amount,
  ownAmounts = [],
  spent,
  tolerancePercent,
}: Pick<Spending, 'amount' | 'ownAmounts' | 'tolerancePercent'> & { spent: readonly bigint[] }): void {
  const tolerance = (amount * tolerancePercent) / 100n;
  const isAlike = (other: bigint) => other >= amount - tolerance && other <= amount + tolerance;
  if (amount > 0n && spent.filter(isAlike).length > ownAmounts.filter(isAlike).length) {
    throw new NoLongerDueError('doubtful');
  }
}
