/** A time in the future counts as old: the clock was set back, so the real age is unknown. */
export function isYoungerThan(ageMs: number, time: number): boolean {
  const passedMs = Date.now() - time;
  return passedMs >= 0 && passedMs < ageMs;
}
