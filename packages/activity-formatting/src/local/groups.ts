import {
  isFinalStatus,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import type { LocalTransactionGroup } from '../types';

/** The same for all records of which a chain can take only one. */
export function getTransactionGroupKey({ id, chainId, txParams: { from, nonce } }: TransactionMeta): string {
  return nonce === undefined ? id : `${chainId}-${from}-${Number(nonce)}`.toLowerCase();
}

/** Makes the group of the records of one key; nothing without records. */
export function buildTransactionGroup(records: readonly TransactionMeta[]): LocalTransactionGroup | undefined {
  const all = [...records].sort((left, right) => left.time - right.time);
  // A chain that was reset gives a nonce out again, and the new payment must not hide behind the one that it has lost.
  const newest = all.findLastIndex((record) => !isReplacement(record) && !isFinalStatus(record.status));
  const primaryTransaction =
    all.slice(Math.max(newest, 0)).findLast(isMined) ??
    all.findLast(({ status }) => !isFinalStatus(status)) ??
    all.at(-1);
  if (!primaryTransaction) return undefined;

  // A nonce that a failed payment left free is used again, and the new payment must not be told as the old one.
  const place = all.indexOf(primaryTransaction);
  const start = all.findLastIndex((record, index) => index <= place && !isReplacement(record));
  const end = all.findIndex((record, index) => index > place && !isReplacement(record));
  const transactions = all.slice(Math.max(start, 0), end === -1 ? undefined : end);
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

/** A cancel, or the speed-up of one. */
export function isCancellation(transaction: TransactionMeta, sameNonce: readonly TransactionMeta[]): boolean {
  const { type, txParams } = transaction;
  if (type !== TransactionType.retry) return type === TransactionType.cancel;
  return sameNonce.some(
    ({ type: otherType, txParams: { to, value, data } }) =>
      otherType === TransactionType.cancel && to === txParams.to && value === txParams.value && data === txParams.data,
  );
}

/** A cancel went out for it, but the chain took the transaction itself. */
export function wasCancelTooLate({ primaryTransaction, transactions, hasCancelled }: LocalTransactionGroup): boolean {
  const hasTried = transactions.some(({ type }) => type === TransactionType.cancel);
  return hasTried && !hasCancelled && isMined(primaryTransaction);
}

/** False while an earlier transaction of the sender waits on that chain: no fee gets this one past it. */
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

const isReplacement = ({ type }: TransactionMeta) => type === TransactionType.cancel || type === TransactionType.retry;
