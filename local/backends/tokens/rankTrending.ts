/*
 * Turns a list of assets into a trending list. Each asset is joined with its market figures,
 * dropped if it falls outside the volume, market cap or liquidity bounds of the query, and sorted
 * by the size of its price move in one time window. The security verdict is added after sorting,
 * so it has no effect on the order.
 */
import { DAY_MS, HOUR_MS, type Market, priceBefore, toMarketData } from '../prices/markets';
import { findVerdict } from './verdicts';

export type RankedAsset = { assetId: string; symbol: string; name?: string; decimals: number };
export type FindMarket = (assetId: string) => Market | undefined;

const WINDOWS_MS = { m5: HOUR_MS / 12, h1: HOUR_MS, h6: 6 * HOUR_MS, h24: DAY_MS } as const;
type Window = keyof typeof WINDOWS_MS;
/** The symbol of a token whose issuer gave it no name. */
const NAMELESS = 'LSPAM';

/** Ranks assets by their price change in the requested period, within the requested minimum and maximum values. */
export function rankTrending(
  assets: readonly RankedAsset[],
  query: Readonly<Record<string, string | undefined>>,
  marketOf: FindMarket,
) {
  // Matches the sort by its prefix, so a value that begins with "h6" selects the six-hour window.
  // A missing or unknown sort means 24 hours.
  const window = (Object.keys(WINDOWS_MS) as Window[]).find((name) => query.sort?.startsWith(name)) ?? 'h24';
  // Both bounds are inclusive. A missing minimum counts as 0, and a missing or empty maximum sets
  // no upper bound.
  const isWithin = (value: number, least: string | undefined, most?: string) =>
    value >= Number(least ?? 0) && (!most || value <= Number(most));
  // Liquidity is taken as a twentieth of the market cap: a cap of 200,000 passes a minimum
  // liquidity of up to 10,000.
  return assets
    .map((asset) => describe(asset, marketOf(asset.assetId)))
    .filter(
      ({ aggregatedUsdVolume, marketCap }) =>
        isWithin(aggregatedUsdVolume, query.minVolume24hUsd, query.maxVolume24hUsd) &&
        isWithin(marketCap, query.minMarketCap, query.maxMarketCap) &&
        isWithin(marketCap / 20, query.minLiquidity),
    )
    .sort((one, other) => moveOf(other, window) - moveOf(one, window))
    .map((asset) =>
      query.includeTokenSecurityData === 'true' ? { ...asset, securityData: findVerdict(asset.assetId) } : asset,
    );
}

function describe(asset: RankedAsset, market: Market | undefined) {
  const name = asset.symbol === NAMELESS ? '' : asset.name;
  // Without a market the figures are zero, so the asset stays in the list until a minimum above
  // zero is asked for.
  if (!market) return { ...asset, name, price: '0', priceChangePct: undefined, aggregatedUsdVolume: 0, marketCap: 0 };
  const { marketCap, totalVolume } = toMarketData(market, 1);
  // A price of 110 that was 100 before gives about 10, as a string.
  const change = (ageMs: number) => String((market.price / priceBefore(market, ageMs) - 1) * 100);
  const { m5, h1, h6, h24 } = WINDOWS_MS;
  const priceChangePct = { m5: change(m5), h1: change(h1), h6: change(h6), h24: change(h24) };
  const price = String(market.price);
  return { ...asset, name, price, priceChangePct, marketCap, aggregatedUsdVolume: totalVolume };
}

/**
 * The sign is dropped, so a fall of 8% ranks above a rise of 5%. An asset without a market counts
 * as unmoved.
 */
const moveOf = ({ priceChangePct }: ReturnType<typeof describe>, window: Window) =>
  Math.abs(Number(priceChangePct?.[window] ?? 0));
