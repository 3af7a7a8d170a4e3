import {
  hasTransactionType,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import { REDESIGNED_TRANSACTION_TYPES } from '~/constants/confirmations';
import { NotificationManager } from './NotificationManager';

// A swap is confirmed on its own screen, which the user may have left before the swap ends.
const REPORTED_TYPES = [...REDESIGNED_TRANSACTION_TYPES, TransactionType.swap];

/** Shows toasts about a transaction that the user confirmed, sped up or cancelled. */
export function handleShowNotification(transactionMeta: TransactionMeta): void {
  if (hasTransactionType(transactionMeta, REPORTED_TYPES) && transactionMeta.status !== TransactionStatus.failed) {
    NotificationManager.watchSubmittedTransaction(transactionMeta);
  }
}
