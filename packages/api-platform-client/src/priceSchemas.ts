import { detail, FigureSchema, PriceSchema, TimeMsSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

const figure = detail(FigureSchema);

export const MarketDataSchema = v.object({
  id: detail(v.string()),
  price: PriceSchema,
  marketCap: figure,
  allTimeHigh: detail(PriceSchema),
  allTimeLow: detail(PriceSchema),
  totalVolume: figure,
  high1d: detail(PriceSchema),
  low1d: detail(PriceSchema),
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

/** `null` means that the service has no price for the asset. Invalid records are absent. */
export const SpotPricesSchema = v.record(v.string(), detail(v.nullable(MarketDataSchema)));

export const PriceHistorySchema = v.object({ prices: usableEntries(v.tuple([TimeMsSchema, PriceSchema])) });
/** Pairs of a time in milliseconds and a price, the oldest first. */
export type PriceHistory = v.InferOutput<typeof PriceHistorySchema>;

/** One interval of a market with its start time. Entries with inconsistent highest and lowest prices are invalid. */
export const CandleSchema = v.pipe(
  v.object({
    time: TimeMsSchema,
    open: PriceSchema,
    high: PriceSchema,
    low: PriceSchema,
    close: PriceSchema,
    volume: v.fallback(
      v.custom<number>((value) => Number.isFinite(value) && Number(value) >= 0),
      0,
    ),
  }),
  v.check(({ open, high, low, close }) => low > 0 && Math.max(open, close) <= high && Math.min(open, close) >= low),
);
export type Candle = v.InferOutput<typeof CandleSchema>;

export const CandlesSchema = v.object({ candles: usableEntries(CandleSchema) });
