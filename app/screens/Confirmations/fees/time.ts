import { strings } from '~/locales/i18n';

const SECOND_MS = 1_000;
const MINUTE_MS = 60_000;

/** "15 - 45 sec", "0.5 - 1 min". */
export function toHumanEstimatedTimeRange(minMs?: number, maxMs?: number): string | undefined {
  if (!minMs || !maxMs) return undefined;
  if (maxMs < MINUTE_MS) return inSeconds(`${inTenths(minMs, SECOND_MS)} - ${inTenths(maxMs, SECOND_MS)}`);
  const isNearlyMinute = minMs >= MINUTE_MS - SECOND_MS && minMs < MINUTE_MS;
  return inMinutes(`${inTenths(isNearlyMinute ? MINUTE_MS : minMs, MINUTE_MS)} - ${inTenths(maxMs, MINUTE_MS)}`);
}

export function toHumanSeconds(durationMs: number): string {
  return inSeconds(`${Math.trunc(durationMs / SECOND_MS)}`);
}

const inSeconds = (time: string) => strings('confirm.fee.seconds', { time });
const inMinutes = (time: string) => strings('confirm.fee.minutes', { time });
const inTenths = (durationMs: number, unitMs: number) => Math.trunc((durationMs * 10) / unitMs) / 10;
