type TimeDifference = { days: number; hours: number; minutes: number };

const MINUTE_MS = 60_000;

/** The time left until a moment, in whole units. All are zero once the moment has passed. */
export function getTimeDifferenceFromNow(timeMs: number): TimeDifference {
  const minutes = Math.max(0, Math.floor((timeMs - Date.now()) / MINUTE_MS)) || 0;
  return { days: Math.floor(minutes / 1440), hours: Math.floor(minutes / 60) % 24, minutes: minutes % 60 };
}
