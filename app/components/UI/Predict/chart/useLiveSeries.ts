import { correctedNow } from '@nembra/controller-host';
import { isValidPrice } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import type { ChartSeries } from './layOutChart';

/** Adds the current prices to the lines of a chart. The id of each line is that of its token. */
export function useLiveSeries(series: readonly ChartSeries[]): readonly ChartSeries[] {
  const { getPrice } = useLiveMarketPrices(series.map(({ id }) => id));
  return useMemo(() => {
    // The other points have the venue's time, which may differ from the phone's.
    const timestamp = correctedNow();
    return series.map((one) => {
      const { bestBid, bestAsk } = getPrice(one.id) ?? {};
      if (!isValidPrice(bestBid) || !isValidPrice(bestAsk)) return one;
      const value = Math.round((bestBid + bestAsk) * 5000) / 100;
      return { ...one, points: [...one.points, { timestamp, value }] };
    });
  }, [series, getPrice]);
}
