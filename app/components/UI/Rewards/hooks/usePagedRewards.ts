/*
 * Keeps a cursor-based list in local state, tagged with the subscription it belongs to. Focus,
 * events and `refetch` load the first page, which replaces the list; `loadMore` appends the page
 * at the stored cursor. Each load takes a new request from `useLatestRequest`, so an answer
 * overtaken by a later load, or meant for another subscription, changes nothing.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { type RewardsEventName, useInvalidateByRewardEvents } from './useInvalidateByRewardEvents';
import { useLatestRequest } from './useLatestRequest';

type Page<Item> = { results: Item[]; has_more: boolean; cursor: string | null };
type Pages<Item> = {
  owner: string;
  items: Item[];
  cursor: string | null;
  isLoading: boolean;
  hasError: boolean;
};

const NONE: readonly never[] = [];

/**
 * Returns a long list of the member's, page by page. It is loaded again when the screen gets the focus and on
 * `events`; the present entries stay until then. `fetchPage` and `events` must be stable.
 */
export function usePagedRewards<Item extends { id: string }>(
  fetchPage: (subscriptionId: string, cursor: string | null) => Promise<Page<Item>>,
  events: readonly RewardsEventName[] = NONE,
) {
  const owner = useSelector(selectRewardsSubscriptionId);
  const [pages, setPages] = useState<Pages<Item>>();
  const beginRequest = useLatestRequest();

  const load = useCallback(
    async (cursor: string | null) => {
      if (!owner) return;
      const request = beginRequest(owner);
      // Applies a change on top of the owner's present pages, or on empty ones after a switch of
      // subscription. Both flags are reset first, so a change names only what differs. A failure
      // thus keeps the entries and the cursor, and `loadMore` can try the same page again.
      const settle = (change: (own: Pages<Item>) => Partial<Pages<Item>>) => {
        if (!request.isNewest()) return;
        setPages((before) => {
          const fresh: Pages<Item> = { owner, items: [], cursor: null, isLoading: false, hasError: false };
          const own = before?.owner === owner ? { ...before, isLoading: false, hasError: false } : fresh;
          return { ...own, ...change(own) };
        });
      };
      settle(() => ({ isLoading: true }));
      await fetchPage(owner, cursor).then(
        ({ results, has_more, cursor: next }) =>
          settle(({ items }) => {
            // Entries can shift between requests. With a and b loaded, a page of b and c adds only
            // c; a page of just b adds nothing and ends the list.
            const known = new Set(cursor ? items.map(({ id }) => id) : NONE);
            const added = results.filter(({ id }) => !known.has(id));
            // A page without new entries would be loaded forever.
            const goesOn = has_more && next !== cursor && added.length > 0;
            return { items: cursor ? [...items, ...added] : added, cursor: goesOn ? next : null };
          }),
        () => settle(() => ({ hasError: true })),
      );
    },
    [owner, fetchPage, beginRequest],
  );

  const refetch = useCallback(() => load(null), [load]);
  const refetchSoon = useCallback(() => void refetch(), [refetch]);
  useFocusEffect(refetchSoon);
  useInvalidateByRewardEvents(events, refetchSoon);

  const own = pages?.owner === owner ? pages : undefined;
  // Before the first load has settled, a member's list counts as loading, so it is not taken for
  // an empty one.
  const { items = NONE, cursor = null, isLoading = owner !== null, hasError = false } = own ?? {};
  const loadMore = () => {
    // A second call during a load is ignored, whereas `refetch` may overtake a running page.
    if (cursor && !isLoading) void load(cursor);
  };
  return { items: items as readonly Item[], hasMore: cursor !== null, isLoading, hasError, loadMore, refetch };
}
