import type { Candle } from '@nembra/api-platform-client';
import type { Trade } from '@nembra/social-controllers';
import type { TimeMarker } from '~/components/UI/AdvancedChart';
import { DAY, HOUR } from '~/constants/time';
import { tradeTimestampToMs } from '../utils/positions';

/** The periods of the chart, from short to long. The order matters. */
export const TIME_PERIODS = ['1H', '1D', '1W', '1M', 'All'] as const;
export type ChartPeriod = (typeof TIME_PERIODS)[number];

/** The period requested from the price service, which has no history of one hour. */
export const PERIOD_TO_API = { '1H': '1d', '1D': '1d', '1W': '7d', '1M': '1m', All: '3y' } as const satisfies Record<
  ChartPeriod,
  string
>;
export const PERIOD_DURATION_MS: Readonly<Record<ChartPeriod, number>> = {
  '1H': HOUR,
  '1D': DAY,
  '1W': 7 * DAY,
  '1M': 30 * DAY,
  All: 1095 * DAY,
};

/** The time can be a number or a numeric text. */
export type PricePoint = readonly [timeMs: number | string, price: number];
export type TimeRange = { min: number; max: number };
export type FocusRequest = { id: string; timestamp: number; nonce: number; spanMs?: number };

function rangeOf(times: readonly number[]): TimeRange | null {
  let range: TimeRange | null = null;
  for (const time of times) {
    if (!Number.isFinite(time)) continue;
    range = range ? { min: Math.min(range.min, time), max: Math.max(range.max, time) } : { min: time, max: time };
  }
  return range;
}

export const getTradeTimestampRange = (trades: readonly Trade[] | undefined): TimeRange | null =>
  rangeOf((trades ?? []).map(({ timestamp }) => tradeTimestampToMs(timestamp)));
export const getPriceTimestampRange = (prices: readonly PricePoint[]): TimeRange | null =>
  rangeOf(prices.map(([time]) => Number(time)));

export function getMarkerTimeRange(markers: readonly Pick<TimeMarker, 'time'>[]) {
  const range = rangeOf(markers.map(({ time }) => time));
  return range && { ...range, center: (range.min + range.max) / 2 };
}

/** The change in percent over the displayed period. */
export function derivePercentChange(
  prices: readonly PricePoint[],
  period: ChartPeriod,
  now: number,
): number | undefined {
  const current = prices.at(-1)?.[1];
  const first = prices[0];
  if (!first || typeof current !== 'number') return undefined;
  const hourAgo = now - HOUR;
  const distance = ([time]: PricePoint) => Math.abs(Number(time) - hourAgo);
  const [, base] =
    period === '1H' ? prices.reduce((best, one) => (distance(one) < distance(best) ? one : best)) : first;
  return base === 0 ? undefined : ((current - base) / base) * 100;
}

/** The end is not compared, because a trade after the last price has only just happened. */
const covers = (known: TimeRange | null, wanted: TimeRange): boolean => known !== null && known.min <= wanted.min;
export const pricesCoverTrades = (prices: readonly PricePoint[], trades: TimeRange): boolean =>
  covers(getPriceTimestampRange(prices), trades);
export const ohlcvDataCoversMarkerRange = (candles: readonly Candle[], markers: TimeRange): boolean =>
  covers(rangeOf([candles[0]?.time ?? Number.NaN]), markers);

type PricesByPeriod = { readonly [Period in ChartPeriod]?: readonly PricePoint[] };
export const hasPeriodPrices = (prices: PricesByPeriod, period: ChartPeriod): boolean => prices[period] !== undefined;

/** The shortest period, not below `start`, in which all trades are visible. Null until that is known. */
export function getFirstLoadedPeriodCoveringTrades(
  trades: readonly Trade[],
  prices: PricesByPeriod,
  start: ChartPeriod,
): ChartPeriod | null {
  const range = getTradeTimestampRange(trades);
  if (!range) return start;
  const index = TIME_PERIODS.indexOf(start);
  for (const period of index < 0 ? [] : TIME_PERIODS.slice(index)) {
    if (!hasPeriodPrices(prices, period)) return null;
    if (pricesCoverTrades(prices[period] ?? [], range)) return period;
  }
  return null;
}

/** The shortest period that includes the time of a trade. */
export function getRecommendedTradeFocusPeriod(timestamp: number, now = Date.now()): ChartPeriod {
  const time = tradeTimestampToMs(timestamp);
  const age = Number.isFinite(time) ? Math.max(0, now - time) : Number.POSITIVE_INFINITY;
  return TIME_PERIODS.find((period) => period !== 'All' && age <= PERIOD_DURATION_MS[period]) ?? 'All';
}

/** The next longer period, for use if the data of this one begin too late. */
export const getFallbackTradeFocusPeriod = (period: ChartPeriod): ChartPeriod | undefined =>
  TIME_PERIODS[TIME_PERIODS.indexOf(period) + 1];

/** How much time the chart shows around one trade. */
export const getTradeFocusSpanMs = (period: ChartPeriod): number => PERIOD_DURATION_MS[period] / 4;

export type IndexMarker = Pick<Trade, 'intent' | 'transactionHash'> & { index: number };

/** Assigns trades to the nearest points of a line. Trades outside the line are left out. */
export function mapTradesToMarkers(trades: readonly Trade[] | undefined, prices: readonly PricePoint[]): IndexMarker[] {
  if (!trades?.length || prices.length < 2) return [];
  const times = prices.map(([time]) => Number(time));
  const last = times.length - 1;
  return trades.flatMap(({ timestamp, intent, transactionHash }) => {
    const time = tradeTimestampToMs(timestamp);
    if (!(time >= times[0]! && time <= times[last]!)) return [];
    let low = 0;
    let high = last;
    while (high - low > 1) {
      const middle = (low + high) >> 1;
      if (times[middle]! <= time) low = middle;
      else high = middle;
    }
    const index = time - times[low]! <= times[high]! - time ? low : high;
    return [{ index, intent, transactionHash }];
  });
}

export type PeriodEntry = { ohlcvData: readonly Candle[]; isLoading: boolean };
export type EntriesByPeriod = { readonly [Period in ChartPeriod]?: PeriodEntry };
export const isSpotPeriodLoaded = (entry: PeriodEntry | undefined): entry is PeriodEntry =>
  entry !== undefined && !entry.isLoading;

/** The longer period that makes all markers visible. Undefined if they already are, or while that is not known. */
export function findPeriodForMarkers(
  active: ChartPeriod,
  entries: EntriesByPeriod,
  markers: TimeRange | null,
): ChartPeriod | undefined {
  const shown = entries[active];
  if (!markers || !isSpotPeriodLoaded(shown) || ohlcvDataCoversMarkerRange(shown.ohlcvData, markers)) return undefined;
  for (const period of TIME_PERIODS.slice(TIME_PERIODS.indexOf(active) + 1)) {
    const entry = entries[period];
    if (!isSpotPeriodLoaded(entry)) return undefined;
    if (ohlcvDataCoversMarkerRange(entry.ohlcvData, markers)) return period;
  }
  return undefined;
}

/** Assumes that the last candle is as long as the one before. */
function getEndOf(candles: readonly Candle[]): number | undefined {
  const last = candles.at(-1)?.time;
  return last === undefined ? undefined : last + (last - (candles.at(-2)?.time ?? last));
}

export type FocusStep =
  | { kind: 'wait' }
  | { kind: 'give-up' }
  | { kind: 'move'; period: ChartPeriod }
  | { kind: 'focus'; time: number; spanMs: number };

/** The next step for making a trade visible. */
export function planTradeFocus({
  request: { timestamp, spanMs },
  candles,
  period,
  hasChart,
}: {
  request: FocusRequest;
  candles: readonly Candle[];
  period: ChartPeriod;
  hasChart: boolean;
}): FocusStep {
  const time = tradeTimestampToMs(timestamp);
  const first = candles[0]?.time;
  const last = getEndOf(candles);
  if (!Number.isFinite(time) || first === undefined || last === undefined) return { kind: 'wait' };
  if (time >= first && time <= last) {
    return hasChart ? { kind: 'focus', time, spanMs: spanMs ?? getTradeFocusSpanMs(period) } : { kind: 'wait' };
  }
  const longer = time < first ? getFallbackTradeFocusPeriod(period) : undefined;
  return longer ? { kind: 'move', period: longer } : { kind: 'give-up' };
}
