import { strings } from '~/locales/i18n';

/** The words that describe how long a payment method takes. */
export const DelayToken = {
  instant: 'instant',
  less_than: 'less_than',
  separator: 'separator',
  minutes: 'minutes',
  minute: 'minute',
  hours: 'hours',
  hour: 'hour',
  business_days: 'business_days',
  business_day: 'business_day',
} as const;
export type DelayToken = (typeof DelayToken)[keyof typeof DelayToken];

const HOUR = 60;
const DAY = 24 * HOUR;
const UNITS = [
  { length: DAY, one: DelayToken.business_day, many: DelayToken.business_days },
  { length: HOUR, one: DelayToken.hour, many: DelayToken.hours },
] as const;
const MINUTES = { length: 1, one: DelayToken.minute, many: DelayToken.minutes } as const;

/** Describes a range of delivery times, given in minutes, as words and numbers. */
export function timeToDescription([lower, upper]: readonly [lower: number, upper: number]): (DelayToken | string)[] {
  if (lower === 0 && upper === 0) return [DelayToken.instant];
  const { length, one, many } = UNITS.find((unit) => (lower || upper) > unit.length) ?? MINUTES;
  const slowest = Math.ceil(upper / length);
  if (lower === 0) return [DelayToken.less_than, String(slowest), slowest === 1 ? one : many];
  return [String(Math.floor(lower / length)), DelayToken.separator, String(slowest), many];
}

export function renderDelayToken(token: DelayToken | string): string {
  if (token === DelayToken.separator) return '-';
  return token in DelayToken
    ? strings(`fiat_on_ramp_aggregator.payment_method.${token as Exclude<DelayToken, 'separator'>}`)
    : token;
}
