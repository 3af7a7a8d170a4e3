import type { TrendingAsset } from '~/util/assets';

export type WatchedToken = Pick<
  TrendingAsset,
  'assetId' | 'name' | 'symbol' | 'decimals' | 'rwaData' | 'securityData'
> & {
  marketData?: {
    price?: number;
    marketCap?: number;
    totalVolume?: number;
    volume24h?: number;
    pricePercentChange24h?: number;
  };
};

/** Data of a trending token's row. */
export type TrendingRowAsset = TrendingAsset & { price: string; marketCap: number; aggregatedUsdVolume: number };

export function mapWatchlistTokenToTrendingAsset({ marketData = {}, ...token }: WatchedToken): TrendingRowAsset {
  const { price, marketCap, totalVolume, volume24h, pricePercentChange24h } = marketData;
  return {
    ...token,
    price: String(price ?? 0),
    marketCap: marketCap ?? 0,
    aggregatedUsdVolume: totalVolume ?? volume24h ?? 0,
    priceChangePct: { h24: pricePercentChange24h === undefined ? undefined : String(pricePercentChange24h) },
  };
}
