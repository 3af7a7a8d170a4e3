import { getIntlDateTimeFormatter } from '../intl';

export const VORN_DISPLAY_TIME_ZONE = 'America/New_York';

const UNKNOWN = '--';
const SETTLEMENT_HOUR_UTC = 14;
const DAY_MS = 86_400_000;

type Moment = Date | number | string;
type Parts = Record<'year' | 'month' | 'day' | 'hour' | 'minute', string>;

/** The date in New York time, such as "2025-03-09". */
export function formatVornDisplayDate(value: Moment): string {
  const parts = getParts(value);
  return parts ? `${parts.year}-${parts.month}-${parts.day}` : UNKNOWN;
}

/** The date and time in New York, such as "2025-03-09 18:05". */
export function formatVornDisplayDateTime(value: Moment): string {
  const parts = getParts(value);
  return parts ? `${formatVornDisplayDate(value)} ${parts.hour}:${parts.minute}` : UNKNOWN;
}

/** The New York time of the next daily settlement. */
export function getVornSettlementDisplayTime(now = new Date()): string {
  const today = new Date(now).setUTCHours(SETTLEMENT_HOUR_UTC, 0, 0, 0);
  const parts = getParts(today > now.getTime() ? today : today + DAY_MS);
  return parts ? `${parts.hour}:${parts.minute}` : UNKNOWN;
}

function getParts(value: Moment): Parts | undefined {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return undefined;
  // Split "03/09/2025, 18:05" by hand: phones lack `formatToParts`.
  const [month, day, year, hour, minute] = getFormatter().format(date).match(/\d+/g) ?? [];
  if (!month || !day || !year || !hour || !minute) return undefined;
  // Some engines write the hour after midnight as 24.
  return { year, month, day, hour: hour === '24' ? '00' : hour, minute };
}

function getFormatter(): Intl.DateTimeFormat {
  return getIntlDateTimeFormatter('en-US', {
    timeZone: VORN_DISPLAY_TIME_ZONE,
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: 'h23',
  });
}
