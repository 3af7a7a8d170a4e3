/*
 * Turns a flat list of items into rows with headers and gives each row a key for rendering.
 */
import type { ActivityItem, GroupedActivityListItem } from './types';

/** Groups items, which come newest first: pending ones under their header, then the others by local day. */
export function groupActivityListItems(items: readonly ActivityItem[]): GroupedActivityListItem[] {
  const pending: GroupedActivityListItem[] = [];
  const ended: GroupedActivityListItem[] = [];
  // Infinity lets the first ended item open a day, whatever its time.
  let date = Number.POSITIVE_INFINITY;
  for (const item of items) {
    if (item.status === 'pending') {
      pending.push({ type: 'item', item });
      continue;
    }
    // `date` is the midnight that began the current day. After an item at 15:00, one at 09:00
    // stays under the same header, and one at 23:00 the evening before opens the next.
    if (item.timestamp < date) {
      date = new Date(item.timestamp).setHours(0, 0, 0, 0);
      ended.push({ type: 'date-header', date });
    }
    ended.push({ type: 'item', item });
  }
  return pending.length > 0 ? [{ type: 'pending-header' }, ...pending, ...ended] : ended;
}

export function getGroupedActivityListItemKey(entry: GroupedActivityListItem, index: number): string {
  if (entry.type === 'pending-header') return 'pending-header';
  if (entry.type === 'date-header') return `date-header-${entry.date}`;
  const { id, raw, chainId, hash, type, timestamp } = entry.item;
  if (id) return `item-${id}`;
  if (raw?.type === 'localTransaction') return `local-transaction-${chainId}-${raw.data.primaryTransaction.id}`;
  // Without id and hash, the index keeps items of equal type and time apart.
  if (!hash) return `${chainId}-${type}-${timestamp}-${index}`;
  return raw?.type === 'apiEvmTransaction' ? `api-evm-transaction-${chainId}-${hash}` : `${chainId}-${type}-${hash}`;
}
