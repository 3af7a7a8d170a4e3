import { useEffect, useEffectEvent, useRef } from 'react';

/** A new record for each pull; the first one asks for nothing. */
export type RefreshSignal = { trigger: number; silentRefresh: boolean };

/** What every section of Explore reads from. */
export type Feed<Item> = { data: readonly Item[]; isLoading: boolean; refetch: () => unknown };

/** Reads a feed anew with each pull. One that is drawn after a pull has just been read. */
export function useFeedRefresh(refresh: RefreshSignal | undefined, refetch: (() => unknown) | undefined): void {
  const answered = useRef(refresh);
  // Only the signal counts: a feed that is handed over anew with each drawing would be asked without end.
  const answer = useEffectEvent((signal: RefreshSignal | undefined) => {
    if (answered.current === signal) return;
    answered.current = signal;
    if (signal && signal.trigger !== 0) void refetch?.();
  });
  useEffect(() => answer(refresh), [refresh]);
}
