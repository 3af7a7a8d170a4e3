import type { TransactionStatus } from '@nembra/transaction-controller';
import type { ActivityStatus, LocalTransactionGroup } from '../types';
import { hasMovedNothing } from './readSentAmount';

const ENDINGS: Partial<Record<TransactionStatus, ActivityStatus>> = {
  confirmed: 'success',
  cancelled: 'cancelled',
  dropped: 'failed',
  failed: 'failed',
  rejected: 'failed',
};

/** The status of a single record, regardless of its replacements. */
export const toActivityStatus = (status: TransactionStatus): ActivityStatus => ENDINGS[status] ?? 'pending';

export function getLocalTransactionStatus({
  initialTransaction,
  primaryTransaction,
  hasCancelled,
}: LocalTransactionGroup): ActivityStatus {
  if (initialTransaction.isSmartTransaction) {
    // Show a relay's own cancellation as a failure, because the user did not cancel.
    const ending = toActivityStatus(initialTransaction.status);
    return ending === 'cancelled' ? 'failed' : ending;
  }
  if (primaryTransaction.txReceipt?.status === '0x0') return 'failed';
  const ending = toActivityStatus(primaryTransaction.status);
  if (ending === 'success' && hasMovedNothing(primaryTransaction)) return 'failed';
  return ending === 'success' && hasCancelled ? 'cancelled' : ending;
}
