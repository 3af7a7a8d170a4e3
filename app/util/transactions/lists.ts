/*
 * Cleans up and searches lists of transactions without changing them. Deduplication takes two
 * passes: the first collects the nonces used by transactions that have not failed, the second
 * keeps or drops each record in its original order.
 */
import type { Hex } from '@nembra/primitives';
import {
  hasTransactionType,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';

const { cancelled, dropped, failed, rejected } = TransactionStatus;
const TERMINAL_FAILURES: readonly TransactionStatus[] = [cancelled, dropped, failed, rejected];

/**
 * Keeps the first record for each sender, chain and nonce. A failed transaction is kept unless another one has used its
 * nonce.
 */
export function dedupeTransactions(transactions: readonly TransactionMeta[]): TransactionMeta[] {
  // The presence of the `isTransfer` key decides, not its value. Records without a sender go too,
  // since senderOf needs one.
  const own = transactions.filter((transaction) => !('isTransfer' in transaction) && transaction.txParams.from);
  const hasFailed = ({ status }: TransactionMeta) => TERMINAL_FAILURES.includes(status);
  const senderOf = ({ chainId, txParams }: TransactionMeta) => `${chainId}-${txParams.from.toLowerCase()}`;
  const nonceOf = (transaction: TransactionMeta) =>
    transaction.txParams.nonce && `${senderOf(transaction)}-${transaction.txParams.nonce}`;
  // Collected before filtering, so that a failed record is dropped even if its successful
  // replacement comes later in the list.
  const liveNonces = new Set(own.filter((transaction) => !hasFailed(transaction)).map(nonceOf));

  const kept = new Set<string>();
  return own.filter((transaction) => {
    const { id, hash, type } = transaction;
    const nonce = nonceOf(transaction);
    const isBridge = type === TransactionType.bridge;
    if (nonce && hasFailed(transaction) && !isBridge && liveNonces.has(nonce)) return false;
    // Bridges are matched by hash, other live transactions by nonce. Failed ones, and those
    // without a nonce, use their own id, so two failures with the same nonce both remain.
    const key =
      isBridge && hash
        ? `${senderOf(transaction)}-bridge-${hash.toLowerCase()}`
        : (!hasFailed(transaction) && nonce) || `${senderOf(transaction)}-${id}`;
    // `add` returns the set, which is truthy, so this both records the key and keeps the
    // transaction.
    return !kept.has(key) && kept.add(key);
  });
}

/** Expects the transactions sorted from oldest to newest. */
export function findLatestNembraPayToken(
  transactions: readonly TransactionMeta[],
  type: TransactionType | undefined,
  excludedId?: string,
): { address: Hex; chainId: Hex } | undefined {
  if (!type) return undefined;
  // A record lacking the token address or the chain is skipped, and the search continues with
  // older ones.
  const pay = transactions.findLast(
    (transaction) =>
      transaction.id !== excludedId &&
      hasTransactionType(transaction, [type]) &&
      transaction.nembraPay?.tokenAddress &&
      transaction.nembraPay.chainId,
  )?.nembraPay;
  return pay && { address: pay.tokenAddress as Hex, chainId: pay.chainId as Hex };
}
