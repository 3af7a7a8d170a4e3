import { type Hex, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '../types';

/** The coins that an account has sent on a chain after a block, including the network's fees. */
export function sumSpentCoins(
  transactions: readonly TransactionMeta[],
  { account, chainId, since }: { account: Hex; chainId: Hex; since: Hex },
): bigint {
  return transactions.reduce((sum, { chainId: ofChain, nestedTransactions = [], txParams, txReceipt }) => {
    const { blockNumber, effectiveGasPrice = '0x0', gasUsed = '0x0', l1Fee = '0x0', status } = txReceipt ?? {};
    const isLater = blockNumber !== undefined && BigInt(blockNumber) > BigInt(since);
    if (ofChain !== chainId || !isLater || !isSameHex(txParams.from, account)) return sum;
    const fee = BigInt(gasUsed) * BigInt(effectiveGasPrice) + BigInt(l1Fee);
    // An upgraded account's transaction to itself spends only what its calls send to others.
    const paid = isSameHex(txParams.to, account) ? nestedTransactions : [txParams];
    const carried = status === '0x0' ? 0n : paid.reduce((total, { value }) => total + BigInt(value || '0x0'), 0n);
    return sum + fee + carried;
  }, 0n);
}
