import { useEffect, useReducer } from 'react';
import { isQuoteExpired } from '~/util/swaps';

type Age = { lastFetchedMs: number | null; refreshRateMs: number; isGoingToRefresh: boolean };

/** Checks the age itself, because timers stop while the app is in the background, and a renewal may be overdue. */
export const isQuoteTooOld = ({ lastFetchedMs, refreshRateMs, isGoingToRefresh }: Age): boolean =>
  isQuoteExpired(isGoingToRefresh, refreshRateMs, lastFetchedMs) ||
  isQuoteExpired(false, 2 * refreshRateMs, lastFetchedMs);

/** Whether the quote is too old; re-renders when the time has passed. */
export function useIsQuoteTooOld(age: Age): boolean {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const { lastFetchedMs, refreshRateMs, isGoingToRefresh } = age;
  const isOld = isQuoteTooOld(age);
  useEffect(() => {
    if (!lastFetchedMs || isOld) return;
    const life = refreshRateMs * (isGoingToRefresh ? 2 : 1);
    const timer = setTimeout(redraw, Math.max(0, lastFetchedMs + life - Date.now()) + 1);
    return () => clearTimeout(timer);
  }, [lastFetchedMs, refreshRateMs, isGoingToRefresh, isOld]);
  return isOld;
}
