/** The state of a provider's live connection. */
export enum WebSocketConnectionState {
  Disconnected = 'disconnected',
  Connecting = 'connecting',
  Connected = 'connected',
}

/** The exchange's names for candle intervals. */
export enum CandlePeriod {
  OneMinute = '1m',
  ThreeMinutes = '3m',
  FiveMinutes = '5m',
  FifteenMinutes = '15m',
  ThirtyMinutes = '30m',
  OneHour = '1h',
  TwoHours = '2h',
  FourHours = '4h',
  EightHours = '8h',
  TwelveHours = '12h',
  OneDay = '1d',
  ThreeDays = '3d',
  OneWeek = '1w',
  /**
   * Differs from one minute, '1m', only in its capital letter, so these values must not be
   * lower-cased.
   */
  OneMonth = '1M',
}

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/**
 * The record type demands a length for each period, so a new one cannot be left out. A month
 * counts as 30 days, so it is not exact for calendar months.
 */
export const CANDLE_PERIOD_MS: Readonly<Record<CandlePeriod, number>> = {
  [CandlePeriod.OneMinute]: MINUTE_MS,
  [CandlePeriod.ThreeMinutes]: 3 * MINUTE_MS,
  [CandlePeriod.FiveMinutes]: 5 * MINUTE_MS,
  [CandlePeriod.FifteenMinutes]: 15 * MINUTE_MS,
  [CandlePeriod.ThirtyMinutes]: 30 * MINUTE_MS,
  [CandlePeriod.OneHour]: HOUR_MS,
  [CandlePeriod.TwoHours]: 2 * HOUR_MS,
  [CandlePeriod.FourHours]: 4 * HOUR_MS,
  [CandlePeriod.EightHours]: 8 * HOUR_MS,
  [CandlePeriod.TwelveHours]: 12 * HOUR_MS,
  [CandlePeriod.OneDay]: DAY_MS,
  [CandlePeriod.ThreeDays]: 3 * DAY_MS,
  [CandlePeriod.OneWeek]: 7 * DAY_MS,
  [CandlePeriod.OneMonth]: 30 * DAY_MS,
};

export const DEFAULT_CANDLE_PERIOD = CandlePeriod.FifteenMinutes;

/** How far back a chart looks. */
export enum TimeDuration {
  OneDay = '1d',
  OneWeek = '1w',
}

const DURATION_MS: Readonly<Record<TimeDuration, number>> = {
  [TimeDuration.OneDay]: DAY_MS,
  [TimeDuration.OneWeek]: 7 * DAY_MS,
};

/** The number of candles of one interval in a duration. */
export function calculateCandleCount(duration: TimeDuration, interval: CandlePeriod): number {
  // Rounds up, so a part of a candle counts as one: a day of 15-minute candles is 86,400,000 /
  // 900,000 = 96, a week of three-day candles is 7 / 3, which becomes 3, and a day of one-month
  // candles is 1, not 0.
  return Math.ceil(DURATION_MS[duration] / CANDLE_PERIOD_MS[interval]);
}
