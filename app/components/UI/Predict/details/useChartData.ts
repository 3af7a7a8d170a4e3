import { correctedNow } from '@nembra/controller-host';
import {
  OPEN_PREDICT_OUTCOME_STATUS,
  type PredictMarketRecord,
  type PredictOutcome,
  PredictPriceHistoryInterval,
  type PredictPricePoint,
} from '@nembra/predict-controller';
import { useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { ChartPoint, ChartSeries } from '../chart/layOutChart';
import { predictPriceHistoryOptions } from '../queries/predictQueries';
import { DAY_IN_MS, getTimestampInMs } from '../queries/timestamps';

const { ONE_HOUR, SIX_HOUR, ONE_DAY, ONE_WEEK, ONE_MONTH, MAX } = PredictPriceHistoryInterval;

/** Minutes between two points for each time range. */
export const TIMEFRAME_FIDELITY = {
  [ONE_HOUR]: 5,
  [SIX_HOUR]: 15,
  [ONE_DAY]: 60,
  [ONE_WEEK]: 240,
  [ONE_MONTH]: 720,
  [MAX]: 1440,
} as const;
export const CHART_TIMEFRAMES = [ONE_HOUR, SIX_HOUR, ONE_DAY, ONE_WEEK, ONE_MONTH, MAX] as const;

/** For a market younger than this, one point per day would be too few. */
const LONG_SPAN_MS = 30 * DAY_IN_MS;
const YOUNG_FIDELITY = TIMEFRAME_FIDELITY[ONE_WEEK];
/** More lines would be hard to tell apart. */
const MOST_SERIES = 3;

const toChartPoint = ({ timestamp, price }: PredictPricePoint): ChartPoint => ({
  timestamp,
  value: Math.round(price * 10_000) / 100,
});

/** The likeliest open outcomes, in the order of the market: their lines keep their colours when the prices change. */
export function getTracked(outcomes: PredictMarketRecord['outcomes']) {
  const open = outcomes.filter(({ status, tokens }) => status === OPEN_PREDICT_OUTCOME_STATUS && tokens[0]?.id);
  const chanceOf = ({ tokens }: PredictOutcome) => tokens[0]!.price || 0;
  const likeliest = [...open].sort((one, other) => chanceOf(other) - chanceOf(one)).slice(0, MOST_SERIES);
  return open
    .filter((outcome) => likeliest.includes(outcome))
    .map(({ tokens, groupItemTitle }) => ({ id: tokens[0]!.id, label: groupItemTitle || tokens[0]!.title }));
}

/** The price history of a market's open outcomes. */
export function useChartData({ outcomes, startDate }: PredictMarketRecord, timeframe: PredictPriceHistoryInterval) {
  const tracked = useMemo(() => getTracked(outcomes), [outcomes]);
  const isYoung = correctedNow() - Date.parse(startDate ?? '') < LONG_SPAN_MS;
  const fidelity = timeframe === MAX && isYoung ? YOUNG_FIDELITY : TIMEFRAME_FIDELITY[timeframe];
  const histories = useQueries({
    queries: tracked.map(({ id }) => predictPriceHistoryOptions({ marketId: id, interval: timeframe, fidelity })),
    combine: gatherHistories,
  });
  const series = useMemo<ChartSeries[]>(
    () =>
      tracked
        .map((one, index) => ({ ...one, points: toChartPoints(histories.answers[index] ?? []) }))
        // A line needs at least two points.
        .filter(({ points }) => points.length > 1),
    [tracked, histories.answers],
  );
  return { series, isLoading: histories.isLoading, isError: histories.isError, refetch: histories.refetch };
}

export const toChartPoints = (points: readonly PredictPricePoint[]) => sortPoints(points).map(toChartPoint);

const sortPoints = (points: readonly PredictPricePoint[]) =>
  points
    .map((point) => ({ ...point, timestamp: getTimestampInMs(point.timestamp) }))
    .sort((one, other) => one.timestamp - other.timestamp);

type Answer = { data?: PredictPricePoint[]; isLoading: boolean; isError: boolean; refetch: () => unknown };

export const gatherHistories = (results: Answer[]) => ({
  answers: results.map(({ data }) => data),
  isLoading: results.some(({ isLoading }) => isLoading),
  isError: results.some(({ isError }) => isError),
  refetch: () => {
    for (const { refetch, data } of results) if (!data?.length) refetch();
  },
});
