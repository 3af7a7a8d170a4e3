/*
 * Combines two live sources: the focused price gives the current figures, and hourly candles give
 * the high and low of the day. Loading depends on the price alone, so the high and low may appear
 * later than the rest.
 */
import { correctedNow } from '@nembra/controller-host';
import { CandlePeriod, TimeDuration } from '@nembra/perps-controller';
import { usePerpsLiveCandles } from './usePerpsLiveCandles';
import { usePerpsLiveFocusedPrice } from './usePerpsPrices';

const DAY_MS = 86_400_000;

export type PerpsMarketStats = {
  /** These values are absent until they are known. */
  currentPrice?: number;
  /** In percent. */
  priceChange24h?: number;
  high24h?: number;
  low24h?: number;
  /** In dollars, like the open interest. */
  volume24h?: number;
  openInterest?: number;
  /** A fraction per hour. */
  fundingRate?: number;
  isLoading: boolean;
};

/** A market's statistics of the last 24 hours. */
export function usePerpsMarketStats(symbol: string): PerpsMarketStats {
  const price = usePerpsLiveFocusedPrice({ symbol });
  const { candleData } = usePerpsLiveCandles({
    symbol,
    interval: CandlePeriod.OneHour,
    duration: TimeDuration.OneDay,
    throttleMs: 5_000,
  });
  // At 10:30, a candle stamped 10:00 yesterday is left out and one stamped 11:00 is kept.
  const since = correctedNow() - DAY_MS;
  const day = candleData?.candles.filter(({ time }) => time > since) ?? [];
  const currentPrice = toFigure(price?.price);
  // Included in the range because candles update more slowly: with a candle high of 105 and a
  // price of 106, the high is 106.
  const reached = currentPrice === undefined ? [] : [currentPrice];
  // Without candles, high and low are left out, as the price alone says nothing about the day.
  return {
    currentPrice,
    priceChange24h: toFigure(price?.percentChange24h),
    ...(day.length > 0 && {
      high24h: Math.max(...day.map(({ high }) => Number(high)), ...reached),
      low24h: Math.min(...day.map(({ low }) => Number(low)), ...reached),
    }),
    volume24h: price?.volume24h,
    openInterest: price?.openInterest,
    fundingRate: price?.funding,
    isLoading: !price,
  };
}

/**
 * Missing or unreadable text gives undefined, so NaN does not reach the result.
 */
function toFigure(text: string | undefined): number | undefined {
  const figure = Number(text ?? Number.NaN);
  return Number.isFinite(figure) ? figure : undefined;
}
