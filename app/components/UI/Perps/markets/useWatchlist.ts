import { toast } from '@nembra/design-system';
import { getPerpsNetwork, PERPS_CONSTANTS, type PerpsControllerState } from '@nembra/perps-controller';
import { useCallback, useMemo } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { usePerpsSelector } from './useMarketList';

export const WATCHLIST_LIMIT = PERPS_CONSTANTS.WatchlistMarketsLimit;

const NOTHING: readonly string[] = Object.freeze([]);
const selectWatchlist = (state: PerpsControllerState | undefined) =>
  state?.watchlistMarkets[getPerpsNetwork(state)] ?? NOTHING;

/** The user's watchlist on the selected network. */
export const useWatchlistSymbols = (): readonly string[] => usePerpsSelector(selectWatchlist);

export function useWatchlistStar(symbol: string): { isWatched: boolean; toggle: () => void } {
  const isWatched = useWatchlistSymbols().includes(symbol);
  const toggle = useCallback(() => {
    const { PerpsController } = EngineHolder.context;
    // Read from the controller, since a second press can come before the screen has updated.
    const wasWatched = PerpsController.getWatchlistMarkets().includes(symbol);
    if (!PerpsController.toggleWatchlistMarket(symbol) && !wasWatched)
      toast({ title: strings('perps.watchlist.full', { count: WATCHLIST_LIMIT }) });
  }, [symbol]);
  return useMemo(() => ({ isWatched, toggle }), [isWatched, toggle]);
}
