import type { TransactionMeta } from '@nembra/transaction-controller';

/** Returns true for a transaction that must get no toast, because its feature reports it itself. */
export type NotificationSkipPredicate = (transaction: TransactionMeta) => boolean;

const predicates = new Set<NotificationSkipPredicate>();

/** The predicate applies until the returned function is called. */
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
