/*
 * Chooses what a market's chart draws. While the period is live, prices from the subscription pass
 * through takeTick into state; before and after it, the query for the history runs instead. Prices
 * collected live stay on the chart once the period has ended, and the history then adds the
 * closing price. A market that was not followed live shows the history alone.
 */
import { correctedNow } from '@nembra/controller-host';
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { predictCryptoPriceHistoryOptions } from '../queries/predictQueries';
import { getSettlingDelay } from '../queries/settling';
import type { LivelineSeries } from './describeSeries';
import { startLiveSeries, takeTick } from './livePoints';
import type { Stretch, StretchPhase } from './stretch';
import { useLiveCryptoPrices } from './useLiveCryptoPrices';

type Params = {
  marketId: string;
  stretch: Stretch;
  phase: StretchPhase;
  /** The market's own dates, which the venue uses to look up prices. */
  dates: { eventStartTime: string; endDate: string };
  target: number | undefined;
  isWatched: boolean;
  twapWindowSeconds?: number;
};

/** The chart data of a market: live prices during its period, otherwise the history of the coin's price. */
export function useCryptoUpDownChartData({
  marketId,
  stretch: { coin, variant, startMs, endMs },
  phase,
  dates,
  target,
  isWatched,
  twapWindowSeconds,
}: Params) {
  const [live, setLive] = useState(() => startLiveSeries(marketId));
  // Prices of the previous market must not appear in this chart.
  const series = live.marketId === marketId ? live : startLiveSeries(marketId);
  // Without a coin the hook does not subscribe, so an unwatched chart or one outside its period
  // receives no prices.
  const { isConnected } = useLiveCryptoPrices(
    phase === 'live' && isWatched ? coin : undefined,
    (update) => {
      // Read outside the updater, which React may run later or more than once and which must give
      // the same result each time.
      const now = correctedNow();
      setLive((known) =>
        takeTick(known.marketId === marketId ? known : startLiveSeries(marketId), update, {
          marketId,
          liveStartMs: startMs,
          liveEndMs: endMs,
          isAveraged: twapWindowSeconds !== undefined,
          now,
        }),
      );
    },
    twapWindowSeconds,
  );

  const endSeconds = endMs / 1000;
  const history = useQuery({
    ...predictCryptoPriceHistoryOptions({ symbol: coin, variant, ...dates }),
    enabled: phase !== 'live',
    // The venue publishes the final price shortly after a period has ended.
    refetchInterval: ({ state }) =>
      isWatched && phase === 'ended' && state.data?.at(-1)?.time !== endSeconds && getSettlingDelay(endMs),
  });
  // Only a point exactly at the end counts as the closing price. Until the history has one, the
  // price of an ended market is undefined.
  const closePrice = phase === 'ended' ? history.data?.find(({ time }) => time === endSeconds)?.value : undefined;

  const { points } = series;
  const chart = useMemo<LivelineSeries | undefined>(() => {
    const startSeconds = startMs / 1000;
    if (phase === 'live' || points.length > 0) {
      if (target === undefined && points.length === 0) return undefined;
      // The target opens the line at the start of the period, unless a live price already holds
      // that second, which would then appear twice.
      const opening = target !== undefined && points[0]?.time !== startSeconds;
      return {
        key: marketId,
        from: startSeconds,
        to: endSeconds,
        target,
        points: [
          ...(opening ? [{ time: startSeconds, value: target }] : []),
          ...points,
          ...(closePrice !== undefined && points.at(-1)!.time < endSeconds
            ? [{ time: endSeconds, value: closePrice }]
            : []),
        ],
      };
    }
    // Reached only outside the live phase and without live points. The first and last points set
    // the frame, so at least two are needed.
    const known = history.data ?? [];
    if (known.length < 2) return undefined;
    const [first, last] = [known[0]!, known.at(-1)!];
    return { key: marketId, from: first.time, to: last.time, target, points: known };
  }, [marketId, phase, points, target, history.data, closePrice, startMs, endSeconds]);

  return {
    chart,
    price: phase === 'ended' ? closePrice : series.price,
    isConnected,
    isWaiting: phase === 'live' && series.isWaiting,
    isLoading: phase !== 'live' && history.isLoading,
    isError: phase !== 'live' && history.isError,
    refetch: history.refetch,
  };
}
