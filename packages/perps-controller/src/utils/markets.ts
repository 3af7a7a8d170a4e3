import { MarketCategory } from '../constants/perpsConfig';
import { parseAssetName } from '../hyperliquid/adapters';
import type { PerpsMarketCategory, PerpsMarketData, PerpsProviderId } from '../types/records';

/** The category that the market list can be narrowed down to, or "new" and "all" for markets without one. */
export type PerpsMarketTypeFilter = PerpsMarketCategory | 'new' | 'all';

type Categorized = Pick<PerpsMarketData, 'marketType' | 'isHip3' | 'isNewMarket'>;

export function getMarketTypeFilter({ marketType, isHip3, isNewMarket }: Categorized): PerpsMarketTypeFilter {
  if (marketType) return marketType;
  if (isNewMarket) return 'new';
  return isHip3 ? 'all' : MarketCategory.CryptoCurrency;
}

export function applyMarketFilters<Market extends Categorized>(
  markets: readonly Market[],
  { categories, limit }: { categories: readonly PerpsMarketTypeFilter[]; limit?: number },
): Market[] {
  const isWanted = (market: Market) => categories.includes('all') || categories.includes(getMarketTypeFilter(market));
  return markets.filter(isWanted).slice(0, limit);
}

/** "TSLA" for "xyz:TSLA". */
export function getPerpsDisplaySymbol(symbol: string): string {
  return parseAssetName(symbol).name;
}

/** The exchange tells of everything that an account does: coins that it trades elsewhere for themselves are no perps. */
export const isSpotMarket = (symbol: string): boolean => /^@|\//.test(symbol);

/** Rows whose reader may change them. */
export function clonePerpsMarketData(rows: readonly PerpsMarketData[]): PerpsMarketData[] {
  return rows.map((row) => ({
    ...row,
    ...(row.keywords && { keywords: [...row.keywords] }),
    ...(row.tags && { tags: [...row.tags] }),
    ...(row.categories && { categories: [...row.categories] }),
  }));
}

/** Where the caches keep what a provider has said on one network. */
export function buildProviderCacheKey(provider: PerpsProviderId, isTestnet: boolean): string {
  return `${provider}:${isTestnet ? 'testnet' : 'mainnet'}`;
}
