import { BigNumber } from 'bignumber.js';
import { CURRENCY_SYMBOLS } from './currencySymbols';

/** A decimal string or a `bigint` keeps all its digits. */
export type NumberFormatter = { format(value: number | string | bigint): string };

const DIGITS_OF_A_DOUBLE = 15;

let isNarrowSymbolKnown: boolean | undefined;

/** Formats numbers like `Intl.NumberFormat`, which on phones accepts only doubles and ignores `narrowSymbol`. */
export function createNumberFormatter(locale: string, options: Intl.NumberFormatOptions = {}): NumberFormatter {
  const platform = new Intl.NumberFormat(locale, options);
  const narrow = options.currencyDisplay === 'narrowSymbol' ? createNarrowing(locale, options) : undefined;
  // Other formats show few digits anyway, or change them.
  const showsAllDigits = !options.notation && !options.maximumSignificantDigits && options.style !== 'percent';

  function write(value: number | string | bigint): string {
    const isDouble = typeof value === 'number' || String(value).length <= DIGITS_OF_A_DOUBLE;
    if (isDouble || !showsAllDigits || Number.isNaN(Number(value))) return platform.format(Number(value));
    const { minimumFractionDigits = 0, maximumFractionDigits = 3 } = platform.resolvedOptions();
    const rounded = new BigNumber(String(value).trim() || 0).dp(maximumFractionDigits, BigNumber.ROUND_HALF_UP);
    if (rounded.precision() <= DIGITS_OF_A_DOUBLE && Number.isFinite(rounded.toNumber())) {
      return platform.format(rounded.toNumber());
    }
    return writeLong(rounded, Math.max(rounded.dp() ?? 0, minimumFractionDigits));
  }

  /** Formats a round number with the same number of digits, and then replaces its digits with the real ones. */
  function writeLong(value: BigNumber, decimals: number): string {
    const digits = value.abs().toFixed(decimals).replace('.', '');
    const round = Number(`${value.isNegative() ? '-' : ''}1e${digits.length - decimals - 1}`);
    if (!value.isFinite() || !Number.isFinite(round)) return value.toFixed(decimals);
    const fixed = { ...options, minimumFractionDigits: decimals, maximumFractionDigits: decimals };
    const numerals = numeralsOf(locale);
    let next = 0;
    return Array.from(new Intl.NumberFormat(locale, fixed).format(round), (character) =>
      numerals.includes(character) ? numerals[Number(digits[next++])] : character,
    ).join('');
  }

  return { format: (value) => (narrow ? narrow(write(value)) : write(value)) };
}

/** Returns the function that replaces "US$5" with "$5" where the platform does not do it itself. */
function createNarrowing(locale: string, { currency = '' }: Intl.NumberFormatOptions) {
  const writeZero = (language: string, code: string) =>
    new Intl.NumberFormat(language, {
      style: 'currency',
      currency: code,
      currencyDisplay: 'narrowSymbol',
      minimumFractionDigits: 0,
    }).format(0);
  const narrow = CURRENCY_SYMBOLS[currency.toLowerCase()];
  isNarrowSymbolKnown ??= writeZero('en', 'CAD') === '$0';
  if (isNarrowSymbolKnown || !narrow) return undefined;

  const wide = writeZero(locale, currency)
    .replace(numeralsOf(locale)[0] ?? '0', '')
    .trim();
  if (wide.length <= narrow.length) return undefined;
  // A currency code is separated from the number by a space even where a symbol is not. "XXX" is formatted as the
  // general symbol "¤".
  const blank = /\s/.test(writeZero(locale, 'XXX')) ? '' : '\u00a0';
  return (text: string) => text.replace(text.includes(wide + blank) ? wide + blank : wide, () => narrow);
}

/** The locale's digits from zero to nine. */
function numeralsOf(locale: string): string[] {
  return Array.from(new Intl.NumberFormat(locale, { useGrouping: false }).format(9_876_543_210)).reverse();
}
