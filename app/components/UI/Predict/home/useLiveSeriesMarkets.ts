import { correctedNow } from '@nembra/controller-host';
import { findLiveMarket, type PredictMarketRecord } from '@nembra/predict-controller';
import { useQueries } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useInterval } from '~/hooks/useInterval';
import { predictSeriesOptions } from '../queries/predictQueries';

const SLOT_MS = 5 * 60_000;

/** The market of each series whose period is the current one. Moves on to the next market when a period ends. */
export function useLiveSeriesMarkets(
  series: readonly { id: string }[],
  { isEnabled = true }: { isEnabled?: boolean } = {},
): PredictMarketRecord[] {
  const [now, setNow] = useState(correctedNow);
  const slot = Math.floor(now / SLOT_MS) * SLOT_MS;
  useInterval(() => setNow(correctedNow()), { delay: isEnabled ? 5000 : undefined });
  const answers = useQueries({
    queries: series.map(({ id: seriesId }) => ({
      ...predictSeriesOptions({
        seriesId,
        endDateMin: new Date(slot).toISOString(),
        endDateMax: new Date(slot + 6 * SLOT_MS).toISOString(),
      }),
      enabled: isEnabled,
    })),
    combine: collect,
  });
  return useMemo(
    () => answers.map((markets) => findLiveMarket(markets, now)).filter((market) => market !== undefined),
    [answers, now],
  );
}

const NONE: PredictMarketRecord[] = [];
const collect = (results: { data?: PredictMarketRecord[] }[]) => results.map(({ data }) => data ?? NONE);
