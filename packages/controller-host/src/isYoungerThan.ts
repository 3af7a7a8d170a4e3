/** A time that lies ahead is old: the clock was set back, and nobody knows how long ago it was. */
export function isYoungerThan(ageMs: number, time: number): boolean {
  const passedMs = Date.now() - time;
  return passedMs >= 0 && passedMs < ageMs;
}
