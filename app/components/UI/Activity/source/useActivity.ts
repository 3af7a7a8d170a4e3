import type { ActivityItem } from '@nembra/activity-formatting';
import { useEffect, useMemo, useRef, useState } from 'react';
import { SECOND } from '~/constants/time';
import { useActivitySources } from './useActivitySources';

const ITEMS_PER_STEP = 50;
/** Limits how many pages are loaded automatically, or a filter with few matches would load the whole history. */
const PAGES_PER_STEP = 5;
/** How long one source may hide the others' older items while it loads its own. */
const PATIENCE_MS = 2 * SECOND;

/** The selected account's activity: pending items first, then the newest. `matches` must be memoised. */
export function useActivity(
  matches?: (item: ActivityItem) => boolean,
  { isOfTokens = false, chainId }: { isOfTokens?: boolean; chainId?: string } = {},
) {
  const activity = useActivitySources({ isOfTokens, chainId, matches });
  const { reader, sources, progress, hasOlder, isLoadingOlder, isOlderReady, loadOlder, retryOlder } = activity;
  const [limit, setLimit] = useState(ITEMS_PER_STEP);
  const [pagesLeft, setPagesLeft] = useState(PAGES_PER_STEP);
  const [isPatient, setPatient] = useState(true);
  const [isEndSeen, setEndSeen] = useState(false);
  const { items, isFull } = useMemo(
    () => reader.read(sources, { limit, matches, showsGaps: !isPatient }),
    [reader, sources, limit, matches, isPatient],
  );
  useEffect(() => {
    if (!isPatient || !isEndSeen) return;
    const timer = setTimeout(() => setPatient(false), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isPatient, isEndSeen]);

  // Older items are loaded only for a user who has seen the end of the list.
  const lacksOlder = !isFull && hasOlder && (isEndSeen || items.length === 0);
  const isSearching = lacksOlder && pagesLeft > 0 && isOlderReady;
  const isLoadingMore = isSearching || (lacksOlder && isLoadingOlder);
  const mustWait = isPatient && isLoadingOlder;
  const askedAt = useRef<unknown>(undefined);
  useEffect(() => {
    if (!isSearching || mustWait || askedAt.current === progress) return;
    askedAt.current = progress;
    setPagesLeft((left) => left - 1);
    loadOlder();
  }, [isSearching, mustWait, loadOlder, progress]);

  return {
    items,
    isLoading: activity.isLoading,
    isLoadingMore,
    /** Older transactions exist, but are loaded only on request. */
    canLookFurther: lacksOlder && !isLoadingMore,
    /** Why the list may be incomplete. */
    gap: activity.gap,
    refresh: activity.refresh,
    /** Whether the list has as many items as it should show at most for now. */
    isFull,
    /** Call this when the end of the list is reached. */
    showMore() {
      setEndSeen(true);
      if (items.filter(({ status }) => status !== 'pending').length < limit) return;
      setLimit(limit + ITEMS_PER_STEP);
      setPagesLeft(PAGES_PER_STEP);
      // Rows that are already listed below a gap must not disappear again.
      setPatient(isFull);
    },
    lookFurther() {
      setPagesLeft(PAGES_PER_STEP);
      retryOlder();
    },
  };
}
