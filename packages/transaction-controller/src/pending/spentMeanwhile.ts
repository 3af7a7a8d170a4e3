import { findBlockAt, sumDepartures } from '@nembra/network-controller';
import { type Hex, isNativeAddress, isSameHex } from '@nembra/primitives';
import { NoLongerDueError } from '../NoLongerDueError';
import type { TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getNetworkClient, type NetworkRequest } from '../utils/network';
import { sumSpentCoins } from '../utils/sumSpentCoins';
import { getConfirmedNonce, getNonceAt } from './receipts';
import { waitForOthers } from './sentMeanwhile';

/** Money that is about to leave by calls that two devices write differently, as those of a quote. */
export type Spending = {
  account: Hex;
  chainId: Hex;
  /** The zero address stands for the chain's coin. */
  token: Hex;
  /** In smallest units. */
  amount: bigint;
  /** In milliseconds since 1970: when the user was asked. */
  since: number;
  /** What this phone has spent since in ways of which it has no transaction. */
  ownAmount?: bigint;
};

type Context = NetworkRequest & {
  isOwnNonce(nonce: number): boolean;
  transactions: readonly TransactionMeta[];
};

/** Two quotes for one payment differ by a little. */
const LEAST_PERCENT = 90n;

/**
 * Fails with a `NoLongerDueError` when another device has spent as much of the money since the user was asked. Nobody can
 * say whether that was for the same, so the user decides. Where the node does not tell, the payment goes on.
 */
export async function checkNotSpentSince(
  { account, amount, chainId, ownAmount = 0n, since, token }: Spending,
  { isOwnNonce, transactions, ...network }: Context,
): Promise<void> {
  const { provider } = getNetworkClient(network);
  const isOwn = (txHash: string) =>
    transactions.some(({ hash, nembraPay }) => [hash, nembraPay?.sourceHash].some((own) => isSameHex(own, txHash)));
  let spent = 0n;
  try {
    const after = await findBlockAt(provider, since);
    const sender = { ...network, address: account };
    // Where the node has forgotten the block, only what still waits is known.
    const firstNonce = await getNonceAt({ ...sender, block: after }).catch(() => getConfirmedNonce(sender));
    const { othersNonces } = await waitForOthers(firstNonce, { ...sender, isOwnNonce });
    // Tokens can also leave by what the account has signed.
    if (othersNonces.length > 0 || !isNativeAddress(token)) {
      const ownCoins = sumSpentCoins(transactions, { account, chainId, since: after });
      spent = await sumDepartures({ account, after, isOwn, ownCoins, provider, token });
    }
  } catch (error) {
    if (error instanceof NoLongerDueError) throw error;
    projectLogger('The node does not tell what other devices have spent', error);
  }
  checkSpent({ amount, spent: spent - ownAmount });
}

/** The same for money whose books the caller has read. */
export function checkSpent({ amount, spent }: { amount: bigint; spent: bigint }): void {
  if (amount > 0n && spent * 100n >= amount * LEAST_PERCENT) throw new NoLongerDueError('doubtful');
}
