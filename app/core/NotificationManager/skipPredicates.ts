import type { TransactionMeta } from '@nembra/transaction-controller';

/** True for a transaction that must get no toast, because its feature reports it in its own way. */
export type NotificationSkipPredicate = (transaction: TransactionMeta) => boolean;

const predicates = new Set<NotificationSkipPredicate>();

/** Holds until the returned function is called. */
export function registerNotificationSkipPredicate(predicate: NotificationSkipPredicate): () => void {
  predicates.add(predicate);
  return () => {
    predicates.delete(predicate);
  };
}

export function getNotificationSkipPredicates(): NotificationSkipPredicate[] {
  return [...predicates];
}

export function clearNotificationSkipPredicates(): void {
  predicates.clear();
}
