import type { Json } from '@nembra/primitives';
import type { TokenI } from './types';

/** What a token's page is opened with. */
export type TokenRecord = Partial<TokenI> & {
  address: string;
  chainId: string;
  source?: string;
  pricePercentChange1d?: number;
  isFromTrending?: boolean;
  securityData?: Json;
  transactionActiveAbTests?: Json[];
};

/** Where a token's page was opened from. */
export const TokenDetailsSource = {
  Unknown: 'unknown',
  MobileTokenList: 'mobile-token-list',
  MobileTokenListPage: 'mobile-token-list-page',
  WatchlistHomepage: 'watchlist-homepage',
  WatchlistFullscreen: 'watchlist-fullscreen',
  WatchlistFullscreenSearch: 'watchlist-fullscreen-search',
  SwapWatchlistFilter: 'swap-watchlist-filter',
  ExploreWatchlistFilter: 'explore-watchlist-filter',
  ExploreNowStocks: 'explore-now-stocks',
  Swap: 'swap',
} as const;
export type TokenDetailsSource = (typeof TokenDetailsSource)[keyof typeof TokenDetailsSource];

export function isExploreTokenDetailsSource(source: string | undefined): boolean {
  return source === TokenDetailsSource.ExploreWatchlistFilter || source === TokenDetailsSource.ExploreNowStocks;
}
