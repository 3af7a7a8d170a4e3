/*
 * Asks one Moxel for the prices of its assets in the wallet's currency and in US dollars, and
 * turns the answers into price records. Two requests run side by side: the conversions decide
 * which assets get a record, while the market data only adds figures to it. A failed conversion
 * request therefore rejects the whole call, and failed market data does not.
 */
import { HandlerType, type MoxelRpcRequest } from '@nembra/moxel-utils';
import { type CaipAssetType, entriesOf, isPrice, type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import type { AssetPrice } from '../types';

/** The Moxel controller has already checked these responses. */
type Rates = { conversionRates: Record<string, Record<string, { rate: string } | undefined>> };
type Markets = { marketData: Record<string, Record<string, Market | undefined>> };
type Market = {
  fungible: boolean;
  pricePercentChange?: Record<string, number>;
} & Partial<Record<(typeof FIGURES)[number], string>>;

/**
 * These names are the same in the answer and in the price record. The changes below need a
 * translation: the value under P1D is stored as pricePercentChange1d.
 */
const FIGURES = ['marketCap', 'totalVolume', 'circulatingSupply', 'allTimeHigh', 'allTimeLow'] as const;
const CHANGES = {
  pricePercentChange1h: 'PT1H',
  pricePercentChange1d: 'P1D',
  pricePercentChange7d: 'P7D',
  pricePercentChange14d: 'P14D',
  pricePercentChange30d: 'P30D',
  pricePercentChange200d: 'P200D',
  pricePercentChange1y: 'P1Y',
} as const;

/** All currencies of the wallet have an ISO 4217 code. */
const toCaipCurrency = (currency: string) => `swift:0/iso4217:${currency.toUpperCase()}`;

/** The prices that a Moxel returns for its assets. Assets without a rate are left out. */
export async function fetchMoxelPrices(
  ask: (request: MoxelRpcRequest) => Promise<unknown>,
  { moxelId, assets, currency }: { moxelId: string; assets: CaipAssetType[]; currency: string },
): Promise<Record<CaipAssetType, AssetPrice>> {
  // For 'eur' the unit is swift:0/iso4217:EUR. The same strings are the keys for looking up rates
  // and markets below, so the answers must use them unchanged.
  const [unit, dollar] = [toCaipCurrency(currency), toCaipCurrency('usd')];
  const send = (handler: HandlerType, params: Json) =>
    ask({ moxelId, origin: ORIGIN_NEMBRA, handler, request: { method: handler, params } });
  // The set removes the double entry when the wallet's currency is the dollar itself. Two assets
  // give four conversions in euros, but only two in dollars.
  const units = [...new Set([unit, dollar])];
  const conversions = assets.flatMap((from) => units.map((to) => ({ from, to })));
  const [rates, markets] = await Promise.all([
    send(HandlerType.OnAssetsConversion, { conversions }) as Promise<Rates | null>,
    (send(HandlerType.OnAssetsMarketData, { assets: assets.map((asset) => ({ asset, unit })) }) as Promise<Markets>)
      // The price history is optional.
      .catch(() => null),
  ]);
  const prices: Record<CaipAssetType, AssetPrice> = {};
  for (const assetId of assets) {
    // An absent rate becomes NaN here instead of throwing, and isPrice then decides about it.
    const rateIn = (to: string) => Number(rates?.conversionRates[assetId]?.[to]?.rate);
    const [price, usdPrice] = [rateIn(unit), rateIn(dollar)];
    if (!isPrice(price)) continue;
    // When only the dollar rate is unusable, the record is still made, without usdPrice.
    prices[assetId] = {
      ...readFigures(markets?.marketData[assetId]?.[unit]),
      assetPriceType: 'fungible',
      price,
      currency,
      ...(isPrice(usdPrice) && { usdPrice }),
      lastUpdated: Date.now(),
    };
  }
  return prices;
}

/**
 * Figures arrive as strings and changes as numbers. An absent figure becomes NaN and an absent
 * change stays undefined; the filter drops both, so the record has no field without a finite
 * number.
 */
function readFigures(market: Market | undefined): Partial<AssetPrice> {
  if (!market?.fungible) return {};
  const figures = FIGURES.map((name) => [name, Number(market[name])] as const);
  const changes = entriesOf(CHANGES).map(([name, span]) => [name, market.pricePercentChange?.[span]] as const);
  return Object.fromEntries([...figures, ...changes].filter(([, figure]) => Number.isFinite(figure)));
}
