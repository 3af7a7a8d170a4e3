import { correctedNow } from '@nembra/controller-host';
import { type PredictGame, PredictPriceHistoryInterval } from '@nembra/predict-controller';
import { toTimestampSeconds } from '../queries/timestamps';

const { ONE_HOUR, SIX_HOUR, ONE_DAY, MAX } = PredictPriceHistoryInterval;
const MINUTE_MS = 60_000;

export type GameTimeframe = 'live' | '1h' | '6h' | '1d' | 'max';

/** What is asked of the venue, with the minutes between two points. The game itself is no interval of its own. */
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

/** From when to when a game has been played, in seconds and by whole minutes, so that a minute asks once. */
export function getGameRange({ startTime, endTime }: Pick<PredictGame, 'startTime' | 'endTime'>, now = correctedNow()) {
  const endMs = Math.min(now, Date.parse(endTime ?? '') || now);
  return {
    startTs: toTimestampSeconds(getMinuteTimestamp(Date.parse(startTime))),
    endTs: toTimestampSeconds(getMinuteTimestamp(endMs) + MINUTE_MS),
  };
}
