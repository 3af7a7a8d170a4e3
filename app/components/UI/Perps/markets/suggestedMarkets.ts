import type { PerpsMarketData } from '@nembra/perps-controller';

/** Suggestions fill the watchlist on the perps home up to this number. */
export const SUGGESTED_WATCHLIST_LIMIT = 5;

/** The first candidates that are not on the watchlist yet. Always at least one. */
export function getSuggestedWatchlistMarkets(
  candidates: readonly PerpsMarketData[],
  watchlist: readonly string[],
  limit = SUGGESTED_WATCHLIST_LIMIT,
): PerpsMarketData[] {
  const watched = new Set(watchlist);
  return candidates.filter(({ symbol }) => !watched.has(symbol)).slice(0, Math.max(1, limit - watchlist.length));
}
