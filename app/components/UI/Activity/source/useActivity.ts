import type { ActivityItem } from '@nembra/activity-formatting';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useActivitySources } from './useActivitySources';

const ITEMS_PER_STEP = 50;
/** Limits how many pages are loaded automatically, or a filter with few matches would load the whole history. */
const PAGES_PER_STEP = 5;

/** The selected account's activity: pending items first, then the newest. `matches` must be memoised. */
export function useActivity(matches?: (item: ActivityItem) => boolean, { isOfTokens = false } = {}) {
  const { reader, sources, pages, isLoading, gap, hasOlder, isLoadingOlder, hasOlderFailed, loadOlder, refresh } =
    useActivitySources({ isOfTokens, matches });
  const [limit, setLimit] = useState(ITEMS_PER_STEP);
  const [pagesLeft, setPagesLeft] = useState(PAGES_PER_STEP);
  const { items, isFull } = useMemo(() => reader.read(sources, { limit, matches }), [reader, sources, limit, matches]);

  const lacksOlder = !isFull && hasOlder;
  const isSearching = lacksOlder && pagesLeft > 0 && !hasOlderFailed;
  const askedBelow = useRef<unknown>(undefined);
  useEffect(() => {
    if (!isSearching || isLoadingOlder || askedBelow.current === pages) return;
    askedBelow.current = pages;
    setPagesLeft((left) => left - 1);
    loadOlder();
  }, [isSearching, isLoadingOlder, loadOlder, pages]);

  return {
    items,
    isLoading,
    isLoadingMore: isSearching || isLoadingOlder,
    /** Older transactions exist, but are loaded only on request. */
    canLookFurther: lacksOlder && !isSearching && !isLoadingOlder,
    /** Why the list may be incomplete. */
    gap,
    refresh,
    /** Call this when the end of the list is reached. */
    showMore() {
      if (!isFull) return;
      setLimit(limit + ITEMS_PER_STEP);
      setPagesLeft(PAGES_PER_STEP);
    },
    lookFurther() {
      setPagesLeft(PAGES_PER_STEP);
      loadOlder();
    },
  };
}
