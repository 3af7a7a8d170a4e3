import { isSpendingCapKind } from './approvals';
import type { ActivityItem } from './types';

type Items = readonly ActivityItem[];

/** One list of all sources, the newest first. Of items with one hash another source's wins, then the local, then the service's. */
export function mergeActivityItems(api: Items, local: Items, others: Items = []): ActivityItem[] {
  const seenHashes = new Set<string>();
  return [...others, ...local, ...api]
    .filter(({ hash }) => {
      const key = hash?.toLowerCase();
      return !key || (!seenHashes.has(key) && seenHashes.add(key));
    })
    .sort((left, right) => right.timestamp - left.timestamp);
}

/** Whether the wallet's own item says more about a transaction than another source's. */
export function shouldPreferLocalActivityItem(local: ActivityItem, other: ActivityItem): boolean {
  // To anybody else a cancel is a payment of nothing to oneself.
  if (local.status === 'cancelled') return true;
  if (local.type !== other.type) return local.type !== 'contractInteraction';
  return (isOnlyToldHere(local) && !isOnlyToldHere(other)) || (hasGasTokenFee(local) && !hasGasTokenFee(other));
}

/** The service reads neither how much may be spent nor what leaves a pool. */
const isOnlyToldHere = ({ type, data }: ActivityItem) =>
  (isSpendingCapKind(type) || type === 'unstake') && data.token?.amount !== undefined;

const hasGasTokenFee = ({ data }: ActivityItem) =>
  data.fees?.some(({ type, amount }) => type === 'gasToken' && amount) ?? false;
