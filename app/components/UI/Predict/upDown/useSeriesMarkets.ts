import { correctedNow } from '@nembra/controller-host';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useInterval } from '~/hooks/useInterval';
import { predictSeriesOptions } from '../queries/predictQueries';
import type { Stretch } from './stretch';

const PAST = 3;
const COMING = 4;
const NONE: PredictMarketRecord[] = [];

/** The markets of a series around the current time, the earliest first. The list moves on when a period ends. */
export function useSeriesMarkets({
  seriesId = '',
  stretch: { startMs, endMs },
  enabled = true,
}: {
  seriesId: string | undefined;
  stretch: Pick<Stretch, 'startMs' | 'endMs'>;
  enabled?: boolean;
}): readonly PredictMarketRecord[] {
  const lengthMs = endMs - startMs;
  // Counted from a period of this series, because its days need not start at midnight.
  const countStretches = () => Math.floor((correctedNow() - startMs) / lengthMs);
  const [, setCount] = useState(0);
  useInterval(() => setCount(countStretches()), { delay: enabled ? 1000 : undefined });
  const currentMs = startMs + countStretches() * lengthMs;
  const { data } = useQuery({
    ...predictSeriesOptions({
      seriesId,
      endDateMin: new Date(currentMs - (PAST - 1) * lengthMs).toISOString(),
      endDateMax: new Date(currentMs + (COMING + 1) * lengthMs).toISOString(),
    }),
    enabled: enabled && seriesId !== '',
    placeholderData: keepPreviousData,
  });
  return data ?? NONE;
}
