import type { Candle } from '@nembra/api-platform-client';
import { CandlePeriod } from '@nembra/perps-controller';
import type { Position } from '@nembra/social-controllers';
import { useQueries, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { toChartCandles, usePerpsLiveCandles } from '~/components/UI/Perps';
import { CHART_DATA_THRESHOLD } from '~/components/UI/Tokens';
import { DAY, MINUTE } from '~/constants/time';
import { apiClient } from '~/core/apiClient';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { isPerpPosition } from '../utils/positions';
import { toPositionAssetId } from '../utils/quickBuyTarget';
import { type ChartPeriod, type EntriesByPeriod, PERIOD_TO_API, type PricePoint, TIME_PERIODS } from './chartRules';

/** The length of a candle for each period. The longest period uses the price history, which goes back further. */
const SPOT_INTERVALS = { '1H': '1m', '1D': '15m', '1W': '1h', '1M': '4h' } as const;
const PERP_INTERVALS = {
  '1H': CandlePeriod.OneMinute,
  '1D': CandlePeriod.FifteenMinutes,
  '1W': CandlePeriod.OneHour,
  '1M': CandlePeriod.FourHours,
  All: CandlePeriod.OneDay,
} as const satisfies Record<ChartPeriod, CandlePeriod>;
const SPOT_PERIODS = TIME_PERIODS.filter((period) => period !== 'All');
const CURRENCY = 'usd';
const NO_CANDLES: readonly Candle[] = [];

type Options = {
  period: ChartPeriod;
  /** Whether to load the longer periods too, to find one that includes all trades. */
  isSearching: boolean;
};

/** The candles of a position's market by period, and a line of prices if there are no candles. */
export function usePositionCandles(position: Position, { period, isSearching }: Options) {
  const perp = usePerpCandles(position, period);
  const spot = useSpotCandles(position, { period, isSearching });
  return isPerpPosition(position) ? { entries: perp, prices: undefined, isLineLoading: false } : spot;
}

function usePerpCandles(position: Position, period: ChartPeriod): EntriesByPeriod {
  const hasPerps = useSelector(selectPerpsEnabledFlag);
  const symbol = isPerpPosition(position) && hasPerps ? position.tokenSymbol : '';
  const { candleData, isLoading } = usePerpsLiveCandles({ symbol, interval: PERP_INTERVALS[period] });
  return useMemo(
    () => ({ [period]: { ohlcvData: toChartCandles(candleData), isLoading: isLoading && symbol !== '' } }),
    [period, candleData, isLoading, symbol],
  );
}

function useSpotCandles(position: Position, { period, isSearching }: Options) {
  const assetId = toPositionAssetId(position);
  const [chainId = '', asset = ''] = assetId?.split('/') ?? [];
  const isWanted = (one: ChartPeriod) =>
    assetId !== undefined &&
    (one === period || (isSearching && TIME_PERIODS.indexOf(one) > TIME_PERIODS.indexOf(period)));
  const series = useQueries({
    queries: SPOT_PERIODS.map((one) =>
      apiClient.prices.getV3CandlesQueryOptions(
        chainId,
        asset,
        { currency: CURRENCY, interval: SPOT_INTERVALS[one] },
        { enabled: isWanted(one), retry: 1, refetchInterval: one === period ? MINUTE : false },
      ),
    ),
    combine: toEntries,
  });
  const entry = period === 'All' ? undefined : series[period];
  const hasNoCandles = entry !== undefined && !entry.isLoading && entry.ohlcvData.length === 0;
  const toHistory = (timePeriod: string, enabled: boolean) =>
    apiClient.prices.getV3HistoricalPricesQueryOptions(
      chainId,
      asset,
      { currency: CURRENCY, timePeriod },
      { enabled, retry: 1 },
    );
  const line = useQuery(toHistory(PERIOD_TO_API[period], hasNoCandles && assetId !== undefined));
  const whole = useQuery(toHistory(PERIOD_TO_API.All, isWanted('All')));
  const wholePrices = whole.data?.prices;

  const entries = useMemo((): EntriesByPeriod => {
    const All = { ohlcvData: toDailyCandles(wholePrices ?? []), isLoading: whole.isLoading };
    return wholePrices || period === 'All' ? { ...series, All } : series;
  }, [series, period, wholePrices, whole.isLoading]);
  return { entries, prices: hasNoCandles ? line.data?.prices : undefined, isLineLoading: line.isLoading };
}

type CandleResult = { data?: { candles: readonly Candle[] }; isLoading: boolean; isFetched: boolean };

/** Too few candles are treated as none. */
function toEntries(results: readonly CandleResult[]): EntriesByPeriod {
  return Object.fromEntries(
    SPOT_PERIODS.flatMap((period, index) => {
      const { data, isLoading, isFetched } = results[index] as CandleResult;
      if (!isLoading && !isFetched) return [];
      const candles = data?.candles ?? [];
      const ohlcvData = candles.length < CHART_DATA_THRESHOLD ? NO_CANDLES : inOrder(candles);
      return [[period, { ohlcvData, isLoading }]];
    }),
  );
}

const inOrder = (candles: readonly Candle[]) => [...candles].sort((one, other) => one.time - other.time);

/** Builds daily candles from a line of prices. Their volume is unknown. */
function toDailyCandles(prices: readonly PricePoint[]): Candle[] {
  const candles: Candle[] = [];
  for (const [at, price] of prices) {
    const time = Math.floor(Number(at) / DAY) * DAY;
    const last = candles.at(-1);
    if (last?.time === time) {
      Object.assign(last, { close: price, high: Math.max(last.high, price), low: Math.min(last.low, price) });
      continue;
    }
    const open = last?.close ?? price;
    candles.push({ time, open, close: price, high: Math.max(open, price), low: Math.min(open, price), volume: 0 });
  }
  return candles;
}
