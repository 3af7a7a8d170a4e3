import type { PerpsMarketData, PerpsMarketTypeFilter } from '@nembra/perps-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { OrderParams } from '../order/PerpsOrderView';
import type { OrderDetailsParams } from '../orders/PerpsOrderDetailsView';
import type { ClosePositionParams } from '../position/PerpsClosePositionView';
import type { TPSLParams } from '../position/PerpsTPSLView';
import type { HeroCardParams } from '../share/PerpsHeroCardView';

const { HOME_TABS, PERPS, WALLET } = RouteNames;

/** The active A/B tests that a trade will be counted for. */
export type ActiveAbTests = readonly { key: string; value: string }[];

export type MarketListParams = {
  defaultMarketTypeFilter?: PerpsMarketTypeFilter;
  defaultSortOptionId?: string;
  defaultSortDirection?: 'asc' | 'desc';
  /** Begins with the markets that the user watches. */
  showWatchlistOnly?: boolean;
  /** Begins with what is searched for. */
  initialSearch?: string;
  /** The market chosen takes the place of the one from which the list was opened. */
  replacesMarket?: boolean;
  source?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

/** At least the symbol is known: the rest comes with the list of markets. */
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

/** The ways between the perps screens, and into them from other areas. */
export function usePerpsNavigation() {
  const navigation = useNavigation<ScreenNavigation>();
  return useMemo(() => {
    // Names the target, so that nothing absent overwrites a screen's own beginning.
    const isInside = () => navigation.getState?.().routeNames?.includes(PERPS.MARKET_LIST) ?? false;
    const open = (screen: string, params: object) => {
      if (!isInside()) navigation.navigate(PERPS.ROOT, { screen, params });
      // Pressed twice, it opens one screen.
      else if (navigation.isFocused?.()) navigation.dispatch(StackActions.push(screen, params));
    };
    return {
      navigateToMarketList: (params: MarketListParams = {}) => open(PERPS.MARKET_LIST, params),
      navigateToMarketDetails: ({ transactionActiveAbTests, ...params }: MarketDetailsParams) =>
        open(PERPS.MARKET_DETAILS, {
          ...params,
          ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
        }),
      /** Shows another market on the screen of this one. */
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
