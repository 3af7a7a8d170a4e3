import { BigNumber } from 'bignumber.js';
import { createNumberFormatter, type NumberFormatter } from './createNumberFormatter';
import { getFigureLocale } from './figureLocale';

const numberFormatters = new Map<string, NumberFormatter>();
const dateFormatters = new Map<string, Intl.DateTimeFormat>();
const currencyDigits = new Map<string, number>();

/** A cached number formatter for a locale. Throws for an invalid currency code. */
export function getIntlNumberFormatter(locale: string, options?: Intl.NumberFormatOptions): NumberFormatter {
  return remember(numberFormatters, locale, options, () => createNumberFormatter(locale, options));
}

/** A cached formatter of dates and times for a locale. */
export function getIntlDateTimeFormatter(locale: string, options?: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  return remember(dateFormatters, locale, options, () => new Intl.DateTimeFormat(locale, options));
}

/** The number of decimal places in which a currency is counted: 2 for dollars, 0 for yen. */
export function getCurrencyDigits(currency: string): number {
  try {
    return remember(currencyDigits, '', { currency }, () => {
      const zero = getIntlNumberFormatter('en', { style: 'currency', currency }).format(0);
      return zero.split('.')[1]?.length ?? 0;
    });
  } catch {
    return 2;
  }
}

/**
 * Formats a number, or writes "<" and the threshold for a smaller one. A negative amount is always below the
 * threshold: pass its absolute value and write the sign yourself. Options with a currency and no `currencyDisplay`
 * use the narrow symbol.
 */
export function formatWithThreshold(
  amount: number | null | undefined,
  threshold: number,
  locale: string,
  options: Intl.NumberFormatOptions = {},
): string {
  if (typeof amount !== 'number' || Number.isNaN(amount)) return '';
  if (options.currency && !options.currencyDisplay) options.currencyDisplay = 'narrowSymbol';
  const formatter = getIntlNumberFormatter(locale, options);
  if (amount === 0) return formatter.format(0);
  return amount < threshold ? `<${formatter.format(threshold)}` : formatter.format(amount);
}

export function getDecimalMark(locale: string): string {
  return getIntlNumberFormatter(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 }).format(1.1)[1] ?? '.';
}

/** Replaces the decimal point of a string with the locale's decimal mark. Digits are not grouped. */
export function withDecimalMark(locale: string, text: string): string {
  return text.replace('.', getDecimalMark(locale));
}

/** Formats 3.1 as "3.1%" in the app's language. A value that rounds to zero has no sign. */
export function formatPercent(
  percent: number,
  options: Intl.NumberFormatOptions = {},
  locale: string = getFigureLocale(),
): string {
  const { minimumFractionDigits = 0, maximumFractionDigits = Math.max(minimumFractionDigits, 2) } = options;
  const rounded = Number(percent.toFixed(maximumFractionDigits)) || 0;
  const style = { ...options, style: 'percent', minimumFractionDigits, maximumFractionDigits } as const;
  return getIntlNumberFormatter(locale, style).format(rounded / 100);
}

/**
 * Formats a token amount for lists and balances. It is cut and never rounded up, so that a user who types the shown
 * amount has enough. Amounts in the millions have no decimals, which would push the symbol out of the row.
 */
export function formatTokenQuantity(amount: string | number, locale: string, maximumFractionDigits = 5): string {
  if (!Number.isFinite(Number(amount))) return '';
  const exact = new BigNumber(String(amount).trim() || 0);
  const size = exact.abs();
  const cut = size.decimalPlaces(size.isLessThan(1e6) ? maximumFractionDigits : 0, BigNumber.ROUND_DOWN);
  const { format } = getIntlNumberFormatter(locale, { maximumFractionDigits });
  const text =
    cut.isZero() && !size.isZero() ? `<${format(Number(`1e-${maximumFractionDigits}`))}` : format(cut.toFixed());
  return exact.isLessThan(0) ? `-${text}` : text;
}

// Creating a formatter takes far longer than using it.
function remember<Formatter>(
  formatters: Map<string, Formatter>,
  locale: string,
  options: object | undefined,
  create: () => Formatter,
): Formatter {
  const key = `${locale} ${JSON.stringify(options)}`;
  const formatter = formatters.get(key) ?? create();
  formatters.set(key, formatter);
  return formatter;
}
