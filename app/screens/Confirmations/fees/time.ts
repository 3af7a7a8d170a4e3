const SECOND_MS = 1_000;
const MINUTE_MS = 60_000;

/** "15 - 45 sec", "0.5 - 1 min". */
export function toHumanEstimatedTimeRange(minMs?: number, maxMs?: number): string | undefined {
  if (!minMs || !maxMs) return undefined;
  if (maxMs < MINUTE_MS) return `${inTenths(minMs, SECOND_MS)} - ${inTenths(maxMs, SECOND_MS)} sec`;
  const isNearlyMinute = minMs >= MINUTE_MS - SECOND_MS && minMs < MINUTE_MS;
  return `${inTenths(isNearlyMinute ? MINUTE_MS : minMs, MINUTE_MS)} - ${inTenths(maxMs, MINUTE_MS)} min`;
}

export function toHumanSeconds(durationMs: number): string {
  return `${Math.trunc(durationMs / SECOND_MS)} sec`;
}

const inTenths = (durationMs: number, unitMs: number) => Math.trunc((durationMs * 10) / unitMs) / 10;
