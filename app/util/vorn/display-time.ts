import { getIntlDateTimeFormatter } from '../intl';

export const VORN_DISPLAY_TIME_ZONE = 'America/New_York';

const UNKNOWN = '--';
const SETTLEMENT_HOUR_UTC = 14;
const DAY_MS = 86_400_000;

type Moment = Date | number | string;
type Parts = Record<'year' | 'month' | 'day' | 'hour' | 'minute', string>;

/** "2025-03-09", in New York. */
export function formatVornDisplayDate(value: Moment): string {
  const parts = getParts(value);
  return parts ? `${parts.year}-${parts.month}-${parts.day}` : UNKNOWN;
}

/** "2025-03-09 18:05", in New York. */
export function formatVornDisplayDateTime(value: Moment): string {
  const parts = getParts(value);
  return parts ? `${formatVornDisplayDate(value)} ${parts.hour}:${parts.minute}` : UNKNOWN;
}

/** The clock time in New York of the next daily settlement. */
export function getVornSettlementDisplayTime(now = new Date()): string {
  const today = new Date(now).setUTCHours(SETTLEMENT_HOUR_UTC, 0, 0, 0);
  const parts = getParts(today > now.getTime() ? today : today + DAY_MS);
  return parts ? `${parts.hour}:${parts.minute}` : UNKNOWN;
}

function getParts(value: Moment): Parts | undefined {
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return undefined;
  // "03/09/2025, 18:05". A phone has no other way to the parts.
  const [month, day, year, hour, minute] = getFormatter().format(date).match(/\d+/g) ?? [];
  if (!month || !day || !year || !hour || !minute) return undefined;
  // Some engines count the hour after midnight as the 24th.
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
