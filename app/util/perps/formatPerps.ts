import {
  formatHyperLiquidPrice,
  formatPerpsFiat,
  PERPS_CONSTANTS,
  type PerpsMarketData,
  PRICE_RANGES_UNIVERSAL,
  parseVolume,
  USDC_DECIMALS,
} from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { formatCompactUsd } from '~/util/amounts';
import { formatDateAndTime, getIntlDateTimeFormatter, getIntlNumberFormatter } from '~/util/intl';

/**
 * Formats money that the user has at the exchange. It is rounded down to the cent, because the exchange refuses an
 * order or a withdrawal of more.
 */
export function formatPerpsFunds(dollars: BigNumber.Value, options?: Parameters<typeof formatPerpsFiat>[1]): string {
  // A computed number can lie just below its cent, as 40.199999999999996 does.
  const exact = new BigNumber(dollars).decimalPlaces(USDC_DECIMALS);
  return formatPerpsFiat(exact.decimalPlaces(2, BigNumber.ROUND_DOWN).toNumber(), options);
}

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const IN_DOLLARS = { style: 'currency', currency: 'USD', currencyDisplay: 'narrowSymbol' } as const;

/**
 * A price with the precision of its market on the exchange: "$2500.5". Without `szDecimals`, the price is rounded for
 * lists.
 */
export function formatPerpsPrice(
  price: number | string,
  { includeCurrencySymbol = true, szDecimals }: { includeCurrencySymbol?: boolean; szDecimals?: number | null } = {},
): string {
  const value = typeof price === 'string' ? Number.parseFloat(price) : price;
  if (!Number.isFinite(value)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const general = () => formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL });
  if (szDecimals === undefined || szDecimals === null) return general();
  try {
    const plain = formatHyperLiquidPrice({ price: value, szDecimals });
    const digits = { useGrouping: false, minimumFractionDigits: plain.split('.')[1]?.length ?? 0 };
    return getIntlNumberFormatter(locale, { ...(includeCurrencySymbol && IN_DOLLARS), ...digits }).format(plain);
  } catch {
    return general();
  }
}

/** Profit or loss in dollars: "+$103.50", "-$27.00", "$0.00". */
export function formatPnl(amount: number | string): string {
  const value = Number(amount);
  if (!Number.isFinite(value)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const text = getIntlNumberFormatter(locale, { ...IN_DOLLARS, minimumFractionDigits: 2 }).format(Math.abs(value));
  return signOf(value, text) + text;
}

/** A change on a perps market, with its sign: "+2.50%" for 2.5. A value that is not a number becomes "0.00%". */
export function formatPercentage(percent: number | string, decimals = 2, language: string = locale): string {
  const value = Number(percent);
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const text = formatPercent(Number.isFinite(value) ? Math.abs(value) : 0, digits, language);
  return signOf(value, text) + text;
}

/** A volume in the language of the app: "$1.25B", "$12K", "$950.00". */
export function formatVolume(value: number | string, decimals?: number): string {
  const dollars = Number(value);
  if (!Number.isFinite(dollars)) return PERPS_CONSTANTS.FallbackPriceDisplay;
  const isThousands = Math.abs(dollars) >= 1e3 && Math.abs(dollars) < 1e6;
  return formatCompactUsd(dollars, decimals ?? (isThousands ? 0 : 2));
}

type MarketTexts = Partial<Pick<PerpsMarketData, 'price' | 'change24h' | 'change24hPercent' | 'volume'>>;

/**
 * Formats a market's figures in the user's language. The market's record holds English texts, by which lists are
 * sorted.
 */
export function readMarketTexts({ price = '', change24h = '', change24hPercent = '', volume = '' }: MarketTexts) {
  const rewrite = (text: string, write: (value: number) => string) => {
    const value = Number(text.replace(/[$,%+]/g, '') || Number.NaN);
    return Number.isNaN(value) ? text : write(value);
  };
  const writePrice = (value: number) => formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL });
  return {
    price: rewrite(price, writePrice),
    change24h: rewrite(change24h, (value) => signOf(value, String(value)) + writePrice(Math.abs(value))),
    change24hPercent: rewrite(change24hPercent, formatPercentage),
    volume: parseVolume(volume) < 0 ? volume : formatVolume(parseVolume(volume)),
  };
}

// A value that rounds to zero has no sign.
const signOf = (value: number, text: string) => (!/[1-9]/.test(text) ? '' : value > 0 ? '+' : '-');

/** The time at which an order was placed. Empty for an invalid time. */
export const formatOrderCardDate = (timestamp: number): string =>
  Number.isNaN(new Date(timestamp).getTime()) ? '' : formatDateAndTime(timestamp);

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
  // Go back by one calendar day: when the clocks change, a day has 23 or 25 hours.
  now.setDate(now.getDate() - 1);
  if (day.toDateString() === now.toDateString()) return strings('perps.yesterday');
  const write = (options: Intl.DateTimeFormatOptions) => getIntlDateTimeFormatter('en-US', options).format(day);
  return `${write({ month: 'short' })} ${write({ day: 'numeric' })}`;
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
