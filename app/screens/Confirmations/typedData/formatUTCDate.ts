import { getIntlDateTimeFormatter } from '~/util/intl';

/** In a field for a date, this stands for no date. */
export const NONE_DATE_VALUE = -1;

/** "01 January 1970, 00:01". What is no time that a calendar knows stays the number that it is. */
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
