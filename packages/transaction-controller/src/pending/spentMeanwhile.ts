import { findBlockAt, readMovements } from '@nembra/network-controller';
import { type Hex, isNativeAddress, isSameHex, readAmount } from '@nembra/primitives';
import { sumBatchCoins } from '../eip7702/batchData';
import { NoLongerDueError } from '../NoLongerDueError';
import type { TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getNetworkClient, type NetworkRequest } from '../utils/network';
import { getConfirmedNonce, getNonceAt } from './receipts';
import { type AskedCall, findSent, waitForOthers } from './sentMeanwhile';

/** Money that is about to leave by calls that two devices write differently, as those of a quote. */
export type Spending = {
  account: Hex;
  chainId: Hex;
  /** The zero address stands for the chain's coin. */
  token: Hex;
  /** In smallest units. */
  amount: bigint;
  /** How far two quotes for one payment may lie apart. */
  tolerancePercent: bigint;
  /** In milliseconds since 1970: when the user was asked. */
  since: number;
  /** What this phone has spent since in ways of which it has no transaction. */
  ownAmounts?: readonly bigint[];
};

type Context = NetworkRequest & {
  findRelayed(after: Hex): Promise<readonly AskedCall[]>;
  isOwnNonce(nonce: number): boolean;
  transactions: readonly TransactionMeta[];
};

/**
 * Fails with a `NoLongerDueError` when another device has spent as much of the money since the user was asked. Nobody can
 * say whether that was for the same, so the user decides. Where the node does not tell, the payment goes on.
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

/** What has left in each transaction that is not this phone's. */
async function readSpent(
  { account, since, token }: Spending,
  { findRelayed, isOwnNonce, transactions, ...network }: Context,
): Promise<bigint[]> {
  const { provider } = getNetworkClient(network);
  const after = await findBlockAt(provider, since);
  const sender = { ...network, address: account };
  const firstNonce = await getNonceAt({ ...sender, block: after }).catch((error) => {
    // Without old states a node tells of coins only while they are on their way, and of tokens by its logs.
    projectLogger('The node has forgotten what the account had sent', error);
    return getConfirmedNonce(sender);
  });
  const { othersNonces } = await waitForOthers(firstNonce, { ...sender, isOwnNonce });
  if (isNativeAddress(token)) {
    const sent = await Promise.all(othersNonces.map((nonce) => findSent(nonce, after, sender)));
    const calls = [...sent, ...(await findRelayed(after))];
    return calls.map((call) => (call ? sumCoins(call, account) : 0n));
  }
  // Tokens can also leave by what the account has signed.
  const amounts = new Map<string, bigint>();
  for (const { amount, txHash } of await readMovements({ account, provider, token }, 'sent', after)) {
    amounts.set(txHash, (amounts.get(txHash) ?? 0n) + amount);
  }
  const isOwn = (txHash: string) =>
    transactions.some(({ hash, nembraPay }) => [hash, nembraPay?.sourceHash].some((own) => isSameHex(own, txHash)));
  return [...amounts].flatMap(([txHash, amount]) => (isOwn(txHash) ? [] : [amount]));
}

/** An upgraded account pays itself nothing, and others what its calls carry. */
const sumCoins = ({ data, to, value }: AskedCall, account: Hex): bigint =>
  isSameHex(to, account) ? sumBatchCoins(data ?? '0x') : (readAmount(value ?? '0x0') ?? 0n);

/** The same for money whose books the caller has read. */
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
