import type { Candle } from '@nembra/api-platform-client';
import type { CandlePeriod, PerpsCandleData } from '@nembra/perps-controller';
import { useCallback, useMemo } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setPerpsChartPreferences } from '~/actions/settings';
import { selectPerpsChartPreferredCandlePeriod } from '~/selectors/perpsChart';
import { usePerpsLiveCandles } from '../hooks/usePerpsLiveCandles';

/** Converts candles to numbers. Invalid ones are left out, as a single one would break the whole chart. */
export function toChartCandles(data: PerpsCandleData | null): Candle[] {
  return (data?.candles ?? [])
    .map(({ time, open, high, low, close, volume }) => ({
      time,
      open: Number(open),
      high: Number(high),
      low: Number(low),
      close: Number(close),
      volume: Number(volume),
    }))
    .filter((candle) => Object.values(candle).every(Number.isFinite) && candle.low > 0);
}

/** A market's candles in the period chosen by the user. */
export function useMarketCandles(symbol: string) {
  const dispatch = useDispatch();
  const period = useSelector(selectPerpsChartPreferredCandlePeriod);
  const { candleData, isLoading, error } = usePerpsLiveCandles({ symbol, interval: period });
  const candles = useMemo(() => toChartCandles(candleData), [candleData]);
  const setPeriod = useCallback(
    (preferredCandlePeriod: CandlePeriod) => dispatch(setPerpsChartPreferences({ preferredCandlePeriod })),
    [dispatch],
  );
  return {
    candles,
    isLoading,
    isAnswered: candleData !== null,
    error,
    period,
    setPeriod,
    seriesKey: `${symbol}|${period}`,
  };
}
