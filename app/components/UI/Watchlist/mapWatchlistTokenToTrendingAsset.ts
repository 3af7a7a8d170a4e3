import type { AggregatedAsset } from '@nembra/asset-views';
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

/** What the rows of trending tokens show. */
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

/** The holdings of an account group by asset id, whatever its letters' case. */
export function buildAssetsByAssetId(
  assetsByChain: Record<string, AggregatedAsset[] | undefined> | undefined,
): Record<string, AggregatedAsset> {
  const assets = Object.values(assetsByChain ?? {}).flatMap((list) => list ?? []);
  return Object.fromEntries(assets.map((asset) => [asset.assetId.toLowerCase(), asset]));
}
