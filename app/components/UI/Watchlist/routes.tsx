import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { WatchlistFullScreenView } from './WatchlistFullScreenView';
import { WatchlistSearchView } from './WatchlistSearchView';

export const WATCHLIST_SCREENS: ScreenTable = {
  [RouteNames.WALLET.WATCHLIST_FULL_VIEW]: { getComponent: () => WatchlistFullScreenView },
  [RouteNames.WALLET.WATCHLIST_SEARCH]: { getComponent: () => WatchlistSearchView },
};
