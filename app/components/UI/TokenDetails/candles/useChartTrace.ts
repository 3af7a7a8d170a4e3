import { useEffect, useRef } from 'react';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';

const INITIAL = {
  name: TraceName.TokenOverviewAdvancedChartInitialVisible,
  op: TraceOperation.TokenOverviewAdvancedChart,
} as const;
const TIME_RANGE = {
  name: TraceName.TokenOverviewAdvancedChartTimeRangeVisible,
  op: TraceOperation.TokenOverviewAdvancedChartTimeRange,
} as const;

/** Keys are the asset, candle interval, period and currency, joined by "|". */
export function getAdvancedChartVisibilityTraceRequest(previousKey: string | null, nextKey: string) {
  const previous = previousKey?.split('|') ?? [];
  const next = nextKey.split('|');
  const isSameSeries =
    previous.length >= 4 && next.length >= 4 && previous[0] === next[0] && previous.at(-1) === next.at(-1);
  return isSameSeries && (previous[1] !== next[1] || previous[2] !== next[2]) ? TIME_RANGE : INITIAL;
}

/** Measures how long a series takes to appear. Call the returned function once it is visible. */
export function useChartTrace(seriesKey: string): () => void {
  const running = useRef<{ name: TraceName; id: string }>(undefined);
  const lastKey = useRef<string>(null);
  useEffect(() => {
    const { name, op } = getAdvancedChartVisibilityTraceRequest(lastKey.current, seriesKey);
    lastKey.current = seriesKey;
    if (running.current) endTrace({ ...running.current, data: { superseded: true } });
    running.current = { name, id: seriesKey };
    trace({ name, op, id: seriesKey });
  }, [seriesKey]);
  return () => {
    if (running.current) endTrace(running.current);
    running.current = undefined;
  };
}
