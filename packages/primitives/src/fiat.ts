import { BigNumber } from 'bignumber.js';
import { CURRENCY_SYMBOLS } from './currencySymbols';
import { getFigureLocale } from './figureLocale';
import { getIntlNumberFormatter, withDecimalMark } from './intl';

const WEI_DECIMALS = 18;

/** The fiat value of an amount of wei, with its currency symbol; undefined without a rate. */
export function weiToFiat(
  wei: number | bigint,
  conversionRate: number | null | undefined,
  currencyCode: string,
): string | undefined {
  if (!conversionRate) return undefined;
  const amount = new BigNumber(wei.toString()).integerValue(BigNumber.ROUND_DOWN);
  if (!amount.isFinite() || amount.isZero()) return addCurrencySymbol(0, currencyCode);
  const fiat = amount.shiftedBy(-WEI_DECIMALS).times(conversionRate);
  return addCurrencySymbol(fiat.decimalPlaces(isCoin(currencyCode) ? 8 : 2).toFixed(), currencyCode);
}

/**
 * Adds the currency's symbol to a fiat amount, or its code if it has no symbol. `extendDecimals` keeps three
 * significant digits of amounts below 0.01; `useSubscript` shortens their zeros to a count.
 */
export function addCurrencySymbol(
  amount: number | string,
  currencyCode: string,
  extendDecimals = false,
  useSubscript = false,
): string {
  const value = new BigNumber(amount);
  const size = value.abs();
  const digits =
    (useSubscript && formatSubscriptNotation(size.toNumber())) ||
    withDecimalMark(getFigureLocale(), toDigits(size, { currencyCode, extendDecimals }));
  const sign = value.isLessThan(0) ? '-' : '';
  const symbol = CURRENCY_SYMBOLS[currencyCode.toLowerCase()];
  return symbol ? `${sign}${symbol}${digits}` : `${sign}${digits} ${currencyCode}`;
}

/** Writes 0.00000123 as "0.0₅123". Returns undefined for a number that is easy to read without it. */
export function formatSubscriptNotation(
  value: number | string,
  { maximumFractionDigits = 4 }: { maximumFractionDigits?: number } = {},
): string | undefined {
  const number = new BigNumber(value);
  if (!number.isGreaterThan(0) || !number.isLessThan('0.0001')) return undefined;
  const fraction = number.precision(maximumFractionDigits).toFixed().slice('0.'.length);
  const zeros = fraction.search(/[1-9]/);
  const count = [...String(zeros)].map((digit) => String.fromCodePoint(0x2080 + Number(digit))).join('');
  return withDecimalMark(getFigureLocale(), `0.0${count}${fraction.slice(zeros)}`);
}

/** Shortens a large number with the locale's abbreviation: 1234567 is "1.23M". `includeK` shortens thousands too. */
export function localizeLargeNumber(
  texts: { t(key: string): string },
  number: number,
  { decimals = 2, includeK = false }: { decimals?: number; includeK?: boolean } = {},
): string {
  const scale = SCALES.find(({ size, name }) => number >= size && (includeK || name !== 'thousand'));
  const digits = { useGrouping: false, minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const { format } = getIntlNumberFormatter(getFigureLocale(), digits);
  if (!scale) return format(number);
  return `${format(number / scale.size)}${texts.t(`token.${scale.name}_abbreviation`)}`;
}

const SCALES = [
  { size: 1e12, name: 'trillion' },
  { size: 1e9, name: 'billion' },
  { size: 1e6, name: 'million' },
  { size: 1e3, name: 'thousand' },
] as const;

function toDigits(
  size: BigNumber,
  { currencyCode, extendDecimals }: { currencyCode: string; extendDecimals: boolean },
): string {
  if (!extendDecimals) return currencyCode.toLowerCase() === 'usd' ? size.toFixed(2) : size.toFixed();
  if (size.isGreaterThanOrEqualTo(0.01)) return size.toFixed(2);
  return size.decimalPlaces(WEI_DECIMALS).precision(3).toFixed();
}

function isCoin(currencyCode: string): boolean {
  return ['btc', 'eth'].includes(currencyCode.toLowerCase());
}
