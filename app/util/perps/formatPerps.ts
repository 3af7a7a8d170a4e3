import {
  formatHyperLiquidPrice,
  formatPerpsFiat,
  PERPS_CONSTANTS,
  PRICE_RANGES_UNIVERSAL,
} from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter, getIntlNumberFormatter } from '~/util/intl';

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const CENTS = { minimumFractionDigits: 2, maximumFractionDigits: 2 } as const;

/** A price with the precision of its market on the exchange: "$2500.5". Without `szDecimals` it is written for lists. */
export function formatPerpsPrice(
  price: number | string,
  { includeCurrencySymbol = true, szDecimals }: { includeCurrencySymbol?: boolean; szDecimals?: number | null } = {},
): string {
  const value = typeof price === 'string' ? Number.parseFloat(price) : price;
  if (!Number.isFinite(value)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const general = () => formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL });
  if (szDecimals === undefined || szDecimals === null) return general();
  try {
    return `${includeCurrencySymbol ? '$' : ''}${formatHyperLiquidPrice({ price: value, szDecimals })}`;
  } catch {
    return general();
  }
}

/** Profit or loss in dollars: "+$103.50", "-$27.00", "$0.00". */
export function formatPnl(amount: number | string): string {
  const value = Number(amount);
  if (!Number.isFinite(value)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const options = { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol', ...CENTS } as const;
  const text = getIntlNumberFormatter('en-US', options).format(Math.abs(value));
  return signOf(value, text) + text;
}

/** "+2.50%" for 2.5. What is no number is "0.00%". */
export function formatPercentage(percent: number | string, decimals = 2): string {
  const value = Number(percent);
  const options = { style: 'percent', minimumFractionDigits: decimals, maximumFractionDigits: decimals } as const;
  const text = getIntlNumberFormatter('en-US', options).format(Number.isFinite(value) ? Math.abs(value) / 100 : 0);
  return signOf(value, text) + text;
}

// What is rounded to nothing has neither been gained nor lost.
const signOf = (value: number, text: string) => (!/[1-9]/.test(text) ? '' : value > 0 ? '+' : '-');

/** "Mar 5, 14:07": when an order was placed. */
export function formatOrderCardDate(timestamp: number): string {
  const date = new Date(timestamp);
  if (Number.isNaN(date.getTime())) return '';
  return `${MONTHS[date.getMonth()]} ${date.getDate()}, ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** "05 Mar 26 • 14:07:09". */
export function formatProOrderCardTimestamp(timestamp: number): string {
  const date = new Date(timestamp);
  if (Number.isNaN(date.getTime())) return '';
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':');
  const year = twoDigits(date.getFullYear() % 100);
  return `${twoDigits(date.getDate())} ${MONTHS[date.getMonth()]} ${year} \u2022 ${clock}`;
}

/** The title of a day in a history: "Today", "Yesterday", "Mar 5". */
export function formatDateSection(timestamp: number): string {
  const day = new Date(timestamp);
  const now = new Date();
  if (day.toDateString() === now.toDateString()) return strings('perps.today');
  // A step in the calendar: where the clocks change, a day has 23 or 25 hours.
  now.setDate(now.getDate() - 1);
  if (day.toDateString() === now.toDateString()) return strings('perps.yesterday');
  const write = (options: Intl.DateTimeFormatOptions) => getIntlDateTimeFormatter('en-US', options).format(day);
  return `${write({ month: 'short' })} ${write({ day: 'numeric' })}`;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
