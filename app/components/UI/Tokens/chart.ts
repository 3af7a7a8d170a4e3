import { Dimensions } from 'react-native';
import { DAY } from '~/constants/time';

export const TOKEN_OVERVIEW_CHART_HEIGHT = Dimensions.get('screen').height * 0.3;
export const TOKEN_OVERVIEW_TIME_RANGE_ROW_HEIGHT = 34;
/** Minimum number of points for a chart. */
export const CHART_DATA_THRESHOLD = 5;

/** In this table "1m" is a month. */
export const TIME_PERIOD_MS = {
  '1d': DAY,
  '1w': 7 * DAY,
  '7d': 7 * DAY,
  '1m': 30 * DAY,
  '3m': 90 * DAY,
  '1y': 365 * DAY,
  '3y': 1095 * DAY,
  all: null,
} as const;
export type TimePeriod = keyof typeof TIME_PERIOD_MS;

/** The period that a chart covers, by candle interval. In these keys "1m" is a minute. */
export const CHART_INTERVAL_CONFIGS = {
  '1m': '1d',
  '5m': '1d',
  '15m': '1d',
  '1h': '1w',
  '4h': '1m',
  '1d': '1m',
  '1w': '1y',
} as const satisfies Record<string, TimePeriod>;
export type TokenOverviewChartInterval = keyof typeof CHART_INTERVAL_CONFIGS;

export const TOKEN_OVERVIEW_CHART_INTERVALS = Object.keys(CHART_INTERVAL_CONFIGS) as TokenOverviewChartInterval[];
export const DEFAULT_TOKEN_OVERVIEW_CHART_INTERVAL: TokenOverviewChartInterval = '15m';

export function isTokenOverviewChartInterval(value: unknown): value is TokenOverviewChartInterval {
  return typeof value === 'string' && Object.hasOwn(CHART_INTERVAL_CONFIGS, value);
}
