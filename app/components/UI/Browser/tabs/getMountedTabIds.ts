import type { BrowserTabRecord } from '~/reducers/browser/types';

type Tab = Pick<BrowserTabRecord, 'id' | 'lastActiveAt'>;

/** The tabs whose pages stay loaded: the most recently used ones, and always the active one. */
export function getMountedTabIds(tabs: readonly Tab[], activeTabId: number | null, max: number): Set<number> {
  const latest = [...tabs].sort((left, right) => (right.lastActiveAt ?? 0) - (left.lastActiveAt ?? 0));
  const ids = latest.slice(0, max).map(({ id }) => id);
  if (activeTabId !== null && !ids.includes(activeTabId) && tabs.some(({ id }) => id === activeTabId)) {
    ids.splice(max - 1, 1, activeTabId);
  }
  return new Set(ids);
}
