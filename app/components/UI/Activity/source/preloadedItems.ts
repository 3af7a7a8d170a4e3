import type { ActivityItem } from '@nembra/activity-formatting';

const MOST_ITEMS = 10;

const items = new Map<string, ActivityItem>();
let counter = 0;

/** Stores an item for its details screen, which may outlive the record. The route contains only the returned key. */
export function stashPreloadedActivityItem(item: ActivityItem): string {
  counter += 1;
  items.delete(String(counter - MOST_ITEMS));
  items.set(String(counter), item);
  return String(counter);
}

export function getPreloadedActivityItem(key: string | undefined): ActivityItem | undefined {
  return key === undefined ? undefined : items.get(key);
}
