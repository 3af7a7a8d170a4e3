import { MarketCategory } from '../constants/perpsConfig';
import { parseAssetName } from '../hyperliquid/adapters';
import type { PerpsMarketCategory, PerpsMarketData, PerpsProviderId } from '../types/records';

/** The filters of the market list: a category, or "new" for HIP-3 markets without one, or "all". */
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

/** Removes the DEX: "xyz:TSLA" becomes "TSLA". */
export function getPerpsDisplaySymbol(symbol: string): string {
  return parseAssetName(symbol).name;
}

/** The exchange's feeds include spot trades of the account, which are not perps. */
export const isSpotMarket = (symbol: string): boolean => /^@|\//.test(symbol);

/** Copies the rows, so that the caller may change them. */
export function clonePerpsMarketData(rows: readonly PerpsMarketData[]): PerpsMarketData[] {
  return rows.map((row) => ({
    ...row,
    ...(row.keywords && { keywords: [...row.keywords] }),
    ...(row.tags && { tags: [...row.tags] }),
    ...(row.categories && { categories: [...row.categories] }),
  }));
}

/** The cache key of a provider's data on one network. */
export function buildProviderCacheKey(provider: PerpsProviderId, isTestnet: boolean): string {
  return `${provider}:${isTestnet ? 'testnet' : 'mainnet'}`;
}
