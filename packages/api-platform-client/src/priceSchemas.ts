import * as v from 'valibot';
import { detail } from './tokenSchemas';

const PriceSchema = v.pipe(v.number(), v.finite(), v.minValue(0));
const figure = detail(v.pipe(v.number(), v.finite()));

export const MarketDataSchema = v.object({
  id: detail(v.string()),
  price: PriceSchema,
  marketCap: figure,
  allTimeHigh: figure,
  allTimeLow: figure,
  totalVolume: figure,
  high1d: figure,
  low1d: figure,
  circulatingSupply: figure,
  dilutedMarketCap: figure,
  marketCapPercentChange1d: figure,
  priceChange1d: figure,
  pricePercentChange1h: figure,
  pricePercentChange1d: figure,
  pricePercentChange7d: figure,
  pricePercentChange14d: figure,
  pricePercentChange30d: figure,
  pricePercentChange200d: figure,
  pricePercentChange1y: figure,
});
export type MarketData = v.InferOutput<typeof MarketDataSchema>;

export const SpotPricesSchema = v.record(v.string(), detail(v.nullable(MarketDataSchema)));
/** null: the service has no price for the asset. A record that cannot be used is absent. */
export type SpotPrices = v.InferOutput<typeof SpotPricesSchema>;

export const PriceHistorySchema = v.object({ prices: v.array(v.tuple([v.number(), PriceSchema])) });
/** Pairs of a time in milliseconds and a price, the oldest first. */
export type PriceHistory = v.InferOutput<typeof PriceHistorySchema>;
