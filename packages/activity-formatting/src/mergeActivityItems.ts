import { isSpendingCapKind } from './approvals';
import type { ActivityItem } from './types';

type Items = readonly ActivityItem[];

/**
 * Merges all sources, the newest first. Of items with the same hash, one from `others` wins, then the local one, then
 * the service's.
 */
export function mergeActivityItems(api: Items, local: Items, others: Items = []): ActivityItem[] {
  const seenHashes = new Set<string>();
  return [...others, ...local, ...api]
    .filter(({ hash }) => {
      const key = hash?.toLowerCase();
      return !key || (!seenHashes.has(key) && seenHashes.add(key));
    })
    .sort((left, right) => right.timestamp - left.timestamp);
}

/** Whether the local item is more informative than the other source's. */
export function shouldPreferLocalActivityItem(local: ActivityItem, other: ActivityItem): boolean {
  // Only the local item knows whether a payment was cancelled, and which one: the service reports any empty payment to
  // oneself as a cancellation.
  if (local.status === 'cancelled' || other.status === 'cancelled') return true;
  if (local.type !== other.type) return local.type !== 'contractInteraction';
  return (isOnlyToldHere(local) && !isOnlyToldHere(other)) || (hasGasTokenFee(local) && !hasGasTokenFee(other));
}

/** Whether only the local item has the amount: the service reads none for approvals and unstaking. */
const isOnlyToldHere = ({ type, data }: ActivityItem) =>
  (isSpendingCapKind(type) || type === 'unstake') && data.token?.amount !== undefined;

const hasGasTokenFee = ({ data }: ActivityItem) =>
  data.fees?.some(({ type, amount }) => type === 'gasToken' && amount) ?? false;
