import type { TransactionStatus } from '@nembra/transaction-controller';
import type { ActivityStatus, LocalTransactionGroup } from '../types';

const ENDINGS: Partial<Record<TransactionStatus, ActivityStatus>> = {
  confirmed: 'success',
  cancelled: 'cancelled',
  dropped: 'failed',
  failed: 'failed',
  rejected: 'failed',
};

export function getLocalTransactionStatus({
  initialTransaction,
  primaryTransaction,
  hasCancelled,
}: LocalTransactionGroup): ActivityStatus {
  if (initialTransaction.isSmartTransaction) {
    // A relay gives up by cancelling: the user did not ask for that.
    const ending = ENDINGS[initialTransaction.status] ?? 'pending';
    return ending === 'cancelled' ? 'failed' : ending;
  }
  if (primaryTransaction.txReceipt?.status === '0x0') return 'failed';
  const ending = ENDINGS[primaryTransaction.status] ?? 'pending';
  return ending === 'success' && hasCancelled ? 'cancelled' : ending;
}
