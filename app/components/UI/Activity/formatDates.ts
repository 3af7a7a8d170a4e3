import { DAY, HOUR, MINUTE, SECOND } from '~/constants/time';
import { locale, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';

const DATE = { month: 'short', day: 'numeric', year: 'numeric' } as const;
const TIME = { hour: 'numeric', minute: '2-digit' } as const;

export function formatActivityListDateHeader(timestamp: number, nowMs = Date.now()): string {
  const day = new Date(timestamp).toDateString();
  const now = new Date(nowMs);
  if (day === now.toDateString()) return strings('perps.today');
  // Subtract a calendar day, not 24 hours: when the clocks change, a day has 23 or 25.
  now.setDate(now.getDate() - 1);
  return day === now.toDateString()
    ? strings('perps.yesterday')
    : getIntlDateTimeFormatter('en-US', DATE).format(timestamp);
}

export const formatTime = (timestamp: number) => getIntlDateTimeFormatter(locale, TIME).format(timestamp);

/** Formats a duration in its largest whole unit: "45 sec", "4 min", "2 h". */
export function formatWait(durationMs: number): string {
  const count = (unitMs: number) => ({ count: Math.max(0, Math.floor(durationMs / unitMs)) });
  if (durationMs >= DAY) return strings('activity.days', count(DAY));
  if (durationMs >= HOUR) return strings('activity.hours', count(HOUR));
  return durationMs >= MINUTE ? strings('activity.minutes', count(MINUTE)) : strings('activity.seconds', count(SECOND));
}
