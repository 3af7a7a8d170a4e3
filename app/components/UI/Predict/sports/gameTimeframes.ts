import { correctedNow } from '@nembra/controller-host';
import { type PredictGame, PredictPriceHistoryInterval } from '@nembra/predict-controller';
import { toTimestampSeconds } from '../queries/timestamps';

const { ONE_HOUR, SIX_HOUR, ONE_DAY, MAX } = PredictPriceHistoryInterval;
const MINUTE_MS = 60_000;

export type GameTimeframe = 'live' | '1h' | '6h' | '1d' | 'max';

/**
 * The venue's interval for each time range, and the minutes between two points. "live" has no interval: it covers the
 * game itself.
 */
export const GAME_TIMEFRAMES: Readonly<
  Record<GameTimeframe, { interval?: PredictPriceHistoryInterval; fidelity: number }>
> = {
  live: { fidelity: 1 },
  '1h': { interval: ONE_HOUR, fidelity: 1 },
  '6h': { interval: SIX_HOUR, fidelity: 5 },
  '1d': { interval: ONE_DAY, fidelity: 15 },
  max: { interval: MAX, fidelity: 60 },
};

const DEFAULTS: Readonly<Record<string, GameTimeframe>> = { ongoing: 'live', scheduled: '6h', ended: 'max' };

export const getDefaultTimeframe = (status: string): GameTimeframe =>
  Object.hasOwn(DEFAULTS, status) ? DEFAULTS[status]! : '6h';

export const getMinuteTimestamp = (timeMs: number) => Math.floor(timeMs / MINUTE_MS) * MINUTE_MS;

/** The time range of a game in seconds, rounded to minutes, so that the query changes only once a minute. */
export function getGameRange({ startTime, endTime }: Pick<PredictGame, 'startTime' | 'endTime'>, now = correctedNow()) {
  const endMs = Math.min(now, Date.parse(endTime ?? '') || now);
  return {
    startTs: toTimestampSeconds(getMinuteTimestamp(Date.parse(startTime))),
    endTs: toTimestampSeconds(getMinuteTimestamp(endMs) + MINUTE_MS),
  };
}
