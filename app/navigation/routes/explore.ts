import type { CaipChainId } from '@nembra/primitives';
import type { AreaRoutes } from './AreaRoutes';

const names = {
  TRENDING_FEED: 'TrendingFeed',
  TRENDING_VIEW: 'TrendingView',
  EXPLORE_SEARCH: 'ExploreSearch',
  EXPLORE_SITES: 'ExploreSites',
  WHATS_HAPPENING_DETAIL: 'WhatsHappeningDetail',
  MARKET_INSIGHTS: 'MarketInsights',
  SHEET: {
    MARKET_INSIGHTS_DISCLAIMER: 'SheetMarketInsightsDisclaimer',
    WALLET_ACTIONS: 'SheetWalletActions',
    TRADE_WALLET_ACTIONS: 'SheetTradeWalletActions',
  },
  WALLET: {
    TRENDING_TOKENS_FULL_VIEW: 'WalletTrendingTokensFullView',
    RWA_TOKENS_FULL_VIEW: 'WalletRwaTokensFullView',
  },
} as const;

type TokenList = {
  /** Only the first one is used. */
  initialNetwork?: readonly CaipChainId[];
  initialQuery?: string;
  /** The source that is passed to the token pages, for analytics. */
  tokenDetailsSource?: string;
};

type Params = {
  /** `initialTab` is an index of `EXPLORE_TAB_INDEX`, and null after that tab was shown. */
  [names.TRENDING_FEED]: { initialTab?: number | null; source?: string } | undefined;
  [names.EXPLORE_SEARCH]: { tabName?: string } | undefined;
  [names.EXPLORE_SITES]: { initialQuery?: string } | undefined;
  [names.WALLET.TRENDING_TOKENS_FULL_VIEW]: TokenList | undefined;
  [names.WALLET.RWA_TOKENS_FULL_VIEW]: TokenList | undefined;
  [names.WHATS_HAPPENING_DETAIL]: { source?: string; initialIndex?: number; outdatedItemId?: string } | undefined;
  /** The position of the button that stays visible. */
  [names.SHEET.TRADE_WALLET_ACTIONS]: { circleX: number; circleY: number; circleSize: number };
  [names.MARKET_INSIGHTS]: { assetId: string; symbol: string; isRestricted?: boolean };
};

export const exploreRouteNames: AreaRoutes<typeof names, Params> = { names };
