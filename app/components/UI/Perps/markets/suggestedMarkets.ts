import type { PerpsMarketData } from '@nembra/perps-controller';

/** How far the watchlist of the perps home is filled up with suggestions. */
export const SUGGESTED_WATCHLIST_LIMIT = 5;

/** Markets to watch, the first of the candidates that are not watched yet. There is always room for one. */
export function getSuggestedWatchlistMarkets(
  candidates: readonly PerpsMarketData[],
  watchlist: readonly string[],
  limit = SUGGESTED_WATCHLIST_LIMIT,
): PerpsMarketData[] {
  const watched = new Set(watchlist);
  return candidates.filter(({ symbol }) => !watched.has(symbol)).slice(0, Math.max(1, limit - watchlist.length));
}
