import { useEffect, useEffectEvent, useRef } from 'react';

/** A new object for each pull-to-refresh. The initial one triggers nothing. */
export type RefreshSignal = { trigger: number; silentRefresh: boolean };

/** The data source of every section in Explore. */
export type Feed<Item> = { data: readonly Item[]; isLoading: boolean; refetch: () => unknown };

/** Refetches a feed on each pull-to-refresh. A feed that mounts after the pull has just been read. */
export function useFeedRefresh(refresh: RefreshSignal | undefined, refetch: (() => unknown) | undefined): void {
  const answered = useRef(refresh);
  // Depend only on the signal: `refetch` may change on each render and would cause endless requests.
  const answer = useEffectEvent((signal: RefreshSignal | undefined) => {
    if (answered.current === signal) return;
    answered.current = signal;
    if (signal && signal.trigger !== 0) void refetch?.();
  });
  useEffect(() => answer(refresh), [refresh]);
}
