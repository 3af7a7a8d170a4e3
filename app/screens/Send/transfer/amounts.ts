import { fromTokenMinimalUnit, toTokenMinimalUnit as readExactAmount } from '@nembra/primitives';

const MOST_DECIMALS_SHOWN = 5;

/**
 * Converts decimal text to the smallest unit. Excess digits are cut off, never rounded, whereas `toTokenMinimalUnit` of
 * `@nembra/primitives` throws for them.
 */
export function toTokenMinimalUnit(text: string, decimals: number | string): bigint {
  const places = Number.parseInt(String(decimals), 10);
  if (!(places >= 0)) throw new Error('The decimals of the token are not known');
  if (!/^\d*\.?\d*$/.test(text)) throw new Error('The amount is no decimal number');
  const [whole, fraction = ''] = text.split('.');
  return readExactAmount(`${whole || '0'}.${fraction.slice(0, places)}`, places);
}

/** Formats a decimal text without its sign, cut to at most five decimals. A smaller amount reads "< 0.00001". */
export function formatToFixedDecimals(
  value: string | undefined,
  decimals = MOST_DECIMALS_SHOWN,
  showsLessThan = true,
  trimsZeros = true,
): string {
  if (!value || isZero(value)) return '0';
  const places = Math.min(decimals, MOST_DECIMALS_SHOWN);
  const [whole, fraction = ''] = value.replace(/^-/, '').split('.');
  const text = `${whole || '0'}.${fraction.slice(0, places).padEnd(places, '0')}`;
  if (showsLessThan && isZero(text)) return `< ${fromTokenMinimalUnit(1n, places)}`;
  return (trimsZeros ? text.replace(/0+$/, '') : text).replace(/\.$/, '');
}

/** The exact product of an amount and a rate, cut to the output's decimals. */
export function convertCurrency(
  amount: string,
  rate: string,
  amountDecimals = 0,
  outputDecimals = 0,
  trimsZeros = false,
): string {
  const rateDecimals = rate.split('.')[1]?.length ?? 0;
  const product = toTokenMinimalUnit(amount, amountDecimals) * readExactAmount(rate, rateDecimals);
  const text = fromTokenMinimalUnit(product, amountDecimals + rateDecimals);
  return formatToFixedDecimals(text, outputDecimals, false, trimsZeros);
}

/** Accepts "12", "12.5", ".5" and "0"; no sign, exponent, comma, blank or lone point. */
export function isValidPositiveNumericString(text: string): boolean {
  return /^(\d+(\.\d+)?|\.\d+)$/.test(text);
}

const isZero = (text: string) => !/[1-9]/.test(text);
