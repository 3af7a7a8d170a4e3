import { strings } from '~/locales/i18n';
import { formatUTCDateFromUnixTimestamp } from './formatUTCDate';

/** "26 December 2026, 10:41 UTC"; in words what no calendar reaches. Takes seconds since 1970 in digits. */
export function describeEnd(seconds: string | undefined): string {
  const time = formatUTCDateFromUnixTimestamp(seconds);
  return time === undefined || (time === seconds && seconds !== '0')
    ? strings('confirm.approval.ends_never')
    : strings('confirm.approval.utc_time', { time: time === '0' ? '01 January 1970, 00:00' : time });
}
