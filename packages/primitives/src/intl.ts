import { BigNumber } from 'bignumber.js';
import { createNumberFormatter, type NumberFormatter } from './createNumberFormatter';
import { getFigureLocale } from './figureLocale';

const numberFormatters = new Map<string, NumberFormatter>();
const dateFormatters = new Map<string, Intl.DateTimeFormat>();

/** A formatter of numbers for a language tag. Fails for a currency code that is none. */
export function getIntlNumberFormatter(locale: string, options?: Intl.NumberFormatOptions): NumberFormatter {
  return remember(numberFormatters, locale, options, () => createNumberFormatter(locale, options));
}

/** A formatter of dates and times for a language tag. */
export function getIntlDateTimeFormatter(locale: string, options?: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  return remember(dateFormatters, locale, options, () => new Intl.DateTimeFormat(locale, options));
}

/**
 * A number as text, or "<" and the threshold for what lies below it. A negative amount lies below too: pass its size and
 * write the sign yourself. Options with a currency and no `currencyDisplay` are given the narrow symbol.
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

/** A text with a point for its decimal mark and no other point, as the locale writes it. Nothing is grouped. */
export function withDecimalMark(locale: string, text: string): string {
  return text.replace('.', getDecimalMark(locale));
}

/** "3.1%" for 3.1, in the language of the app. What is rounded to nothing has no sign. */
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
 * The one way in which lists and balances write an amount of a token: cut, never rounded, so that whoever types what they
 * read has that much. Millions lose their decimals, which would push the symbol out of its row.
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

// Making a formatter takes far longer than using it.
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
