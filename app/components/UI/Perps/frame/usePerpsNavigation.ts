import type { PerpsMarketData, PerpsMarketTypeFilter } from '@nembra/perps-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { ActiveABTestAssignment } from '~/core/ABTests';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { OrderParams } from '../order/PerpsOrderView';
import type { OrderDetailsParams } from '../orders/PerpsOrderDetailsView';
import type { ClosePositionParams } from '../position/PerpsClosePositionView';
import type { TPSLParams } from '../position/PerpsTPSLView';
import type { HeroCardParams } from '../share/PerpsHeroCardView';

const { HOME_TABS, PERPS, WALLET } = RouteNames;

/** Active A/B tests to report with a trade. */
export type ActiveAbTests = readonly ActiveABTestAssignment[];

export type MarketListParams = {
  defaultMarketTypeFilter?: PerpsMarketTypeFilter;
  defaultSortOptionId?: string;
  defaultSortDirection?: 'asc' | 'desc';
  /** Shows only the watchlist at first. */
  showWatchlistOnly?: boolean;
  /** The initial search text. */
  initialSearch?: string;
  /** The chosen market replaces the market screen from which the list was opened. */
  replacesMarket?: boolean;
  source?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

/** Only the symbol is required; the rest is loaded with the market list. */
export type ShownMarket = Pick<PerpsMarketData, 'symbol'> & Partial<PerpsMarketData>;

export type MarketDetailsParams = {
  market: ShownMarket;
  initialTab?: 'position' | 'orders';
  source?: string;
  source_section?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

type ScreenNavigation = NavigationReference & {
  getState?(): { routeNames?: readonly string[] };
  isFocused?(): boolean;
};

/** Navigation between the perps screens, and to them from other areas. */
export function usePerpsNavigation() {
  const navigation = useNavigation<ScreenNavigation>();
  return useMemo(() => {
    // Whether the current screen is a perps screen. From other areas, the perps root is opened first.
    const isInside = () => navigation.getState?.().routeNames?.includes(PERPS.MARKET_LIST) ?? false;
    const open = (screen: string, params: object) => {
      if (!isInside()) navigation.navigate(PERPS.ROOT, { screen, params });
      // A second press must not open the screen again.
      else if (navigation.isFocused?.()) navigation.dispatch(StackActions.push(screen, params));
    };
    return {
      navigateToMarketList: (params: MarketListParams = {}) => open(PERPS.MARKET_LIST, params),
      navigateToMarketDetails: ({ transactionActiveAbTests, ...params }: MarketDetailsParams) =>
        open(PERPS.MARKET_DETAILS, {
          ...params,
          ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
        }),
      /** Changes the market of the current screen. */
      replaceMarket: (market: ShownMarket) => navigation.setParams({ market }),
      navigateToOrder: (params: OrderParams) => open(PERPS.ORDER, params),
      navigateToTPSL: (params: TPSLParams) => open(PERPS.TPSL, params),
      navigateToClosePosition: (params: ClosePositionParams) => open(PERPS.CLOSE_POSITION, params),
      navigateToOrderDetails: (params: OrderDetailsParams) => open(PERPS.ORDER_DETAILS, params),
      navigateToOrderBook: (market: ShownMarket) => open(PERPS.ORDER_BOOK, { market }),
      navigateToHeroCard: (params: HeroCardParams) => navigation.navigate(PERPS.HERO_CARD, params),
      navigateToTransactions: () => open(PERPS.TRANSACTIONS, {}),
      navigateToPositions: () => open(PERPS.POSITIONS, {}),
      navigateToHome: () => navigation.navigate(PERPS.ROOT, { screen: PERPS.HOME }, { pop: true }),
      navigateToWallet: () => navigation.navigate(HOME_TABS, { screen: WALLET.HOME }, { pop: true }),
    };
  }, [navigation]);
}
