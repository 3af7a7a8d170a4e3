/*
 * Describes a token as it is handed around before all its details are known, and names the places
 * from which its details can be opened. The source values are plain strings, and their prefix
 * carries meaning: it tells the explore sources from the others.
 */
import type { Json } from '@nembra/primitives';
import type { TokenI } from './types';

export type TokenRecord = Partial<TokenI> & {
  /**
   * The address and chain id are required again here, because `Partial` makes every field of
   * `TokenI` optional.
   */
  address: string;
  chainId: string;
  source?: string;
  pricePercentChange1d?: number;
  isFromTrending?: boolean;
  securityData?: Json;
  transactionActiveAbTests?: Json[];
};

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
  ExploreNowMovers: 'explore-now-movers',
  ExploreCrypto: 'explore-crypto',
  ExploreCryptoBanner: 'explore-crypto-banner',
  ExploreRwas: 'explore-rwas',
  ExploreSearch: 'explore-search',
  ExploreTrendingList: 'explore-trending-list',
  ExploreTrendingListBanner: 'explore-trending-list-banner',
  ExploreStocksList: 'explore-stocks-list',
  Swap: 'swap',
} as const;
export type TokenDetailsSource = (typeof TokenDetailsSource)[keyof typeof TokenDetailsSource];

/**
 * A new source value that starts with "explore-" counts without a change here; an undefined source
 * gives false.
 */
export function isExploreTokenDetailsSource(source: string | undefined): boolean {
  return source?.startsWith('explore-') ?? false;
}
