/**
 * Whether something happened less than this long ago. If the phone's clock was set back a little, nothing becomes old;
 * if it was set back further than the age, everything does.
 */
export function isYoungerThan(ageMs: number, time: number, now = Date.now()): boolean {
  return Math.abs(now - time) < ageMs;
}
