import { getIntlDateTimeFormatter } from '~/util/intl';

/** Stands for "no date" in a date field. */
export const NONE_DATE_VALUE = -1;

/** Formats Unix seconds as "01 January 1970, 00:01". A number that is not a valid time is returned unchanged. */
export function formatUTCDateFromUnixTimestamp<Seconds extends number | string | undefined>(
  seconds: Seconds,
): Seconds | string {
  const date = new Date(Number(seconds) * 1000);
  if (!Number(seconds) || Number.isNaN(date.getTime())) return seconds;
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const month = getIntlDateTimeFormatter('en-US', { month: 'long', timeZone: 'UTC' }).format(date);
  const year = String(date.getUTCFullYear()).padStart(4, '0');
  const time = `${twoDigits(date.getUTCHours())}:${twoDigits(date.getUTCMinutes())}`;
  return `${twoDigits(date.getUTCDate())} ${month} ${year}, ${time}`;
}
