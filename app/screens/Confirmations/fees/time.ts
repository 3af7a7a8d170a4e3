import { MINUTE, SECOND } from '~/constants/time';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';

/** For example "15 - 45 sec" or "0.5 - 1 min". */
export function toHumanEstimatedTimeRange(minMs?: number, maxMs?: number): string | undefined {
  if (!minMs || !maxMs) return undefined;
  if (maxMs < MINUTE) return inSeconds(`${inTenths(minMs, SECOND)} - ${inTenths(maxMs, SECOND)}`);
  const isNearlyMinute = minMs >= MINUTE - SECOND && minMs < MINUTE;
  return inMinutes(`${inTenths(isNearlyMinute ? MINUTE : minMs, MINUTE)} - ${inTenths(maxMs, MINUTE)}`);
}

export function toHumanSeconds(durationMs: number): string {
  return inSeconds(`${Math.trunc(durationMs / SECOND)}`);
}

const inSeconds = (time: string) => strings('confirm.fee.seconds', { time });
const inMinutes = (time: string) => strings('confirm.fee.minutes', { time });
const inTenths = (durationMs: number, unitMs: number) =>
  withDecimalMark(locale, String(Math.trunc((durationMs * 10) / unitMs) / 10));
