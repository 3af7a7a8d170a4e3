import { findReplacement, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import type { FiatOrder } from '~/reducers/fiatOrders';

/**
 * open: nothing was sent. asked: the user is being asked, or has just agreed. sent: the crypto was sent. unclear: the
 * sending seems to have failed, but a node may still have the transaction.
 */
export type SalePayment = {
  status: 'open' | 'asked' | 'sent' | 'unclear';
  transaction?: TransactionMeta;
  hash?: string;
};

type Sale = Pick<FiatOrder, 'sellActionId' | 'sellTxHash'>;

const BEFORE_SENDING: readonly TransactionStatus[] = [
  TransactionStatus.unapproved,
  TransactionStatus.approved,
  TransactionStatus.signed,
];
const SENT: readonly TransactionStatus[] = [TransactionStatus.submitted, TransactionStatus.confirmed];

/**
 * Returns whether the crypto of a sale has been sent, according to the wallet's own record of the transaction and its
 * speed-ups.
 */
export function getSalePayment(
  { sellActionId, sellTxHash }: Sale,
  transactions: readonly TransactionMeta[],
): SalePayment {
  const first = sellActionId ? transactions.find(({ actionId }) => actionId === sellActionId) : undefined;
  // A refused transaction leaves no record. For an old one that was sent, the hash is still stored.
  if (!first) return sellTxHash ? { status: 'sent', hash: sellTxHash } : { status: 'open' };
  const transaction = followReplacements(first, transactions);
  const { hash, status, txReceipt } = transaction;
  if (BEFORE_SENDING.includes(status)) return { status: 'asked', transaction, hash };
  if (SENT.includes(status)) return { status: 'sent', transaction, hash };
  const isProven = !hash || txReceipt !== undefined || transaction.replacedById !== undefined;
  return isProven ? { status: 'open' } : { status: 'unclear', transaction, hash };
}

function followReplacements(first: TransactionMeta, transactions: readonly TransactionMeta[]): TransactionMeta {
  const visited = new Set<TransactionMeta>();
  let last = first;
  while (!visited.has(last)) {
    visited.add(last);
    last = findReplacement(last, transactions) ?? last;
  }
  return last;
}
