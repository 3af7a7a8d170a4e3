import { correctedNow } from '@nembra/controller-host';
import { isValidPrice } from '@nembra/predict-controller';
import { useMemo } from 'react';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import type { ChartSeries } from './layOutChart';

/** The lines, continued to what their tokens cost now. Each is named by its token. */
export function useLiveSeries(series: readonly ChartSeries[]): readonly ChartSeries[] {
  const { getPrice } = useLiveMarketPrices(series.map(({ id }) => id));
  return useMemo(() => {
    // The points before it carry the venue's time.
    const timestamp = correctedNow();
    return series.map((one) => {
      const { bestBid, bestAsk } = getPrice(one.id) ?? {};
      if (!isValidPrice(bestBid) || !isValidPrice(bestAsk)) return one;
      const value = Math.round((bestBid + bestAsk) * 5000) / 100;
      return { ...one, points: [...one.points, { timestamp, value }] };
    });
  }, [series, getPrice]);
}
