import {
  hasTransactionType,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import { QXM_CARD } from '~/constants/origins';
import { AppLogger } from '~/util/logger';
import { getNotificationSkipPredicates, type NotificationSkipPredicate } from './skipPredicates';

const MONEY_TYPES = [TransactionType.moneyAccountDeposit, TransactionType.moneyAccountWithdraw];

/** The features behind these types show their own toasts. */
const SKIP_TYPES = [
  TransactionType.kusdClaim,
  TransactionType.kusdConversion,
  ...MONEY_TYPES,
  TransactionType.perpsDeposit,
  TransactionType.perpsDepositAndOrder,
  TransactionType.perpsWithdraw,
  TransactionType.predictClaim,
  TransactionType.predictDeposit,
  TransactionType.predictDepositAndOrder,
  TransactionType.predictWithdraw,
];

// While such a transaction has one of these statuses, it creates helper transactions without naming them yet. Once it
// is submitted or handed to a relay it may wait for hours, and must not silence other payments.
const PREPARING_STATUSES: readonly TransactionStatus[] = [TransactionStatus.approved, TransactionStatus.signed];

export function shouldSkipNotification(
  transaction: TransactionMeta,
  transactions: readonly TransactionMeta[],
): boolean {
  if (hasTransactionType(transaction, SKIP_TYPES) || transaction.origin === QXM_CARD || transaction.paysFor)
    return true;
  // These transactions are batches without a type of their own.
  if (transaction.nestedTransactions?.some((call) => hasTransactionType(call, MONEY_TYPES))) return true;
  const selfReporting = transactions.filter((other) => hasTransactionType(other, SKIP_TYPES));
  return (
    selfReporting.some(({ relay, status }) => PREPARING_STATUSES.includes(status) && !relay?.isHandedOver) ||
    transactions.some(({ requiredTransactionIds }) => requiredTransactionIds?.includes(transaction.id)) ||
    selfReporting.some(({ batchId }) => batchId && batchId === transaction.batchId) ||
    getNotificationSkipPredicates().some((predicate) => ask(predicate, transaction))
  );
}

function ask(predicate: NotificationSkipPredicate, transaction: TransactionMeta): boolean {
  try {
    return predicate(transaction);
  } catch (error) {
    AppLogger.error(error, 'Notification skip predicate threw');
    return false;
  }
}
