import {
  findReplacement,
  isFinalStatus,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import type { LocalTransactionGroup } from '../types';

/** The key of a record's group. All records of which a chain can mine only one share it. */
export function getTransactionGroupKey({ id, chainId, txParams: { from, nonce } }: TransactionMeta): string {
  return nonce === undefined ? id : `${chainId}-${from}-${Number(nonce)}`.toLowerCase();
}

/** All possible hashes of a transaction, in lower case. A relay reports only later which variant it published. */
export function getPossibleHashes({ hash, relay }: TransactionMeta): string[] {
  return [...new Set([hash, ...(relay?.hashes ?? [])].flatMap((one) => one?.toLowerCase() ?? []))];
}

/** Builds the main group of records with the same key; undefined without records. */
export function buildTransactionGroup(records: readonly TransactionMeta[]): LocalTransactionGroup | undefined {
  const all = sortByTime(records);
  // Prefer the newest open payment: after a reset of the chain, a new one can have the same nonce as a lost one.
  const newest = all.findLastIndex((record) => !isReplacement(record) && !isFinalStatus(record.status));
  const primaryTransaction =
    all.slice(Math.max(newest, 0)).findLast(isMined) ??
    all.findLast(({ status }) => !isFinalStatus(status)) ??
    all.at(-1);
  const payment = splitByPayment(all).find((one) => one.includes(primaryTransaction as TransactionMeta));
  return payment && primaryTransaction && toGroup(payment, primaryTransaction);
}

/**
 * Builds groups for failed payments whose nonce a different payment used. Each gets its own item, unless the other
 * payment does the same.
 */
export function buildUnmadeGroups(
  records: readonly TransactionMeta[],
  counting: LocalTransactionGroup,
): LocalTransactionGroup[] {
  return splitByPayment(sortByTime(records))
    .filter((payment) => payment[0] !== counting.initialTransaction && payment.every(wasNeverMade))
    .filter((payment) => !payment.some((record) => findReplacement(record, records)))
    .map((payment) => toGroup(payment, payment.at(-1) as TransactionMeta));
}

/** Splits records into payments, each with its speed-ups and cancellations. */
function splitByPayment(sorted: readonly TransactionMeta[]): TransactionMeta[][] {
  const payments: TransactionMeta[][] = [];
  for (const record of sorted) {
    const last = payments.at(-1);
    if (last && isReplacement(record)) last.push(record);
    else payments.push([record]);
  }
  return payments;
}

function toGroup(transactions: TransactionMeta[], primaryTransaction: TransactionMeta): LocalTransactionGroup {
  const [initialTransaction = primaryTransaction] = transactions;
  const { nonce } = initialTransaction.txParams;
  return {
    initialTransaction,
    primaryTransaction,
    transactions,
    ...(nonce !== undefined && { nonce }),
    hasCancelled: isCancellation(primaryTransaction, transactions),
    hasRetried: transactions.some(({ type }) => type === TransactionType.retry),
  };
}

const sortByTime = (records: readonly TransactionMeta[]) => [...records].sort((left, right) => left.time - right.time);

/** Whether a transaction is a cancellation, or the speed-up of one. */
export function isCancellation(transaction: TransactionMeta, sameNonce: readonly TransactionMeta[]): boolean {
  const { type, txParams } = transaction;
  if (type !== TransactionType.retry) return type === TransactionType.cancel;
  return sameNonce.some(
    ({ type: otherType, txParams: { to, value, data } }) =>
      otherType === TransactionType.cancel && to === txParams.to && value === txParams.value && data === txParams.data,
  );
}

/** Whether the user tried to cancel a transaction that was mined anyway. */
export function wasCancelTooLate({ primaryTransaction, transactions, hasCancelled }: LocalTransactionGroup): boolean {
  const hasTried = transactions.some(({ type }) => type === TransactionType.cancel);
  return hasTried && !hasCancelled && isMined(primaryTransaction);
}

/** Whether no earlier transaction of the sender is pending on the chain. Otherwise a higher fee would not help. */
export function computeIsEarliestNonce(
  transaction: TransactionMeta,
  transactions: readonly TransactionMeta[],
): boolean {
  const { chainId, txParams } = transaction;
  return !transactions.some(
    (other) =>
      !isFinalStatus(other.status) &&
      Number(other.txParams.nonce) < Number(txParams.nonce) &&
      other.chainId.toLowerCase() === chainId.toLowerCase() &&
      other.txParams.from.toLowerCase() === txParams.from.toLowerCase(),
  );
}

const isMined = ({ status, txReceipt }: TransactionMeta) =>
  status === TransactionStatus.confirmed || txReceipt !== undefined;

const wasNeverMade = (record: TransactionMeta) => isFinalStatus(record.status) && !isMined(record);

const isReplacement = ({ type }: TransactionMeta) => type === TransactionType.cancel || type === TransactionType.retry;
