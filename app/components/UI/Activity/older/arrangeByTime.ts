import type { ActivityItem, GroupedActivityListItem } from '@nembra/activity-formatting';

/** Inserts a date row at the time when the account was added to this phone. Older items were made elsewhere. */
export function arrangeByTime(items: readonly ActivityItem[], importTime: number): GroupedActivityListItem[] {
  const entries = items.map((item): GroupedActivityListItem => ({ type: 'item', item }));
  const newestBefore = items.findIndex(({ status, timestamp }) => status !== 'pending' && timestamp < importTime);
  if (newestBefore >= 0) entries.splice(newestBefore, 0, { type: 'date-header', date: importTime });
  return entries;
}
