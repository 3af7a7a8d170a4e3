/*
 * Puts the transactions of an Across quote into sending order and picks the type under which the
 * deposit is shown. Approvals come first, because the swap can only spend tokens that were
 * approved before it.
 */
import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { getEffectiveTransactionType } from '../../utils/paidCalls';
import type { AcrossSwapApproval, AcrossTransaction } from './acrossApi';

export type AcrossOrderedTransaction = AcrossTransaction & {
  chainId: number;
  kind: 'approval' | 'swap';
  type?: TransactionType;
};

/** The transactions that the account sends, in order. */
export function getAcrossOrderedTransactions({
  quote: { approvalTxns = [], swapTx },
  swapType,
}: {
  quote: AcrossSwapApproval;
  swapType?: TransactionType;
}): AcrossOrderedTransaction[] {
  // Approvals without a chain run on the chain of the swap, so each result has a definite
  // `chainId`.
  const approvals = approvalTxns.map((approval) => ({
    ...approval,
    chainId: approval.chainId ?? swapTx.chainId,
    kind: 'approval' as const,
    type: TransactionType.tokenMethodApprove,
  }));
  return [...approvals, { ...swapTx, kind: 'swap', type: swapType }];
}

/** The type that the deposit is shown and counted as. */
export function getAcrossDepositType(transaction: TransactionMeta): TransactionType {
  // Tested before the effective type, so a Predict withdrawal is never labelled as a deposit.
  if (hasTransactionType(transaction, [TransactionType.predictWithdraw])) return TransactionType.predictAcrossWithdraw;
  const type = getEffectiveTransactionType(transaction);
  switch (type) {
    // A transaction without an effective type is counted as a perps deposit; types not listed here
    // are kept as they are.
    case undefined:
    case TransactionType.perpsDeposit:
    case TransactionType.perpsDepositAndOrder:
      return TransactionType.perpsAcrossDeposit;
    case TransactionType.predictDeposit:
    case TransactionType.predictDepositAndOrder:
      return TransactionType.predictAcrossDeposit;
    default:
      return type;
  }
}
