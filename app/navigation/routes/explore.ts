import type { AreaRoutes } from './AreaRoutes';

const names = {
  TRENDING_FEED: 'TrendingFeed',
  TRENDING_VIEW: 'TrendingView',
  WHATS_HAPPENING_DETAIL: 'WhatsHappeningDetail',
  MARKET_INSIGHTS: 'MarketInsights',
  SHEET: {
    MARKET_INSIGHTS_DISCLAIMER: 'SheetMarketInsightsDisclaimer',
    WALLET_ACTIONS: 'SheetWalletActions',
    TRADE_WALLET_ACTIONS: 'SheetTradeWalletActions',
  },
  WALLET: {
    TRENDING_TOKENS_FULL_VIEW: 'WalletTrendingTokensFullView',
  },
} as const;

type Params = {
  [names.TRENDING_FEED]: { initialTab?: string; source?: string } | undefined;
  [names.WHATS_HAPPENING_DETAIL]: { source?: string; initialIndex?: number; outdatedItemId?: string } | undefined;
  /** Where the control lies that stays in sight. */
  [names.SHEET.TRADE_WALLET_ACTIONS]: { circleX: number; circleY: number; circleSize: number };
  [names.MARKET_INSIGHTS]: { assetId: string; symbol: string };
};

export const exploreRouteNames: AreaRoutes<typeof names, Params> = { names };
