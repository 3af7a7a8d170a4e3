import type { AreaRoutes } from './AreaRoutes';

const names = {
  TRENDING_FEED: 'TrendingFeed',
  TRENDING_VIEW: 'TrendingView',
  WHATS_HAPPENING_DETAIL: 'WhatsHappeningDetail',
  WALLET: {
    TRENDING_TOKENS_FULL_VIEW: 'WalletTrendingTokensFullView',
  },
} as const;

type Params = {
  [names.TRENDING_FEED]: { initialTab?: string; source?: string } | undefined;
};

export const exploreRouteNames: AreaRoutes<typeof names, Params> = { names };
