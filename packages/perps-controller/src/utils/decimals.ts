import { BigNumber } from 'bignumber.js';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { DECIMAL_PRECISION_CONFIG } from '../constants/hyperLiquidConfig';
import { perpsError } from './errors';

const { MaxPriceDecimals, MaxSignificantFigures } = DECIMAL_PRECISION_CONFIG;

/** Writes a number without an exponent, which the exchange would refuse: 1e-7 becomes "0.0000001". */
export function toPlainText(value: number | string | BigNumber): string {
  return new BigNumber(typeof value === 'number' ? String(value) : value).toFixed();
}

/** Formats a price for the exchange: a whole number, or at most 5 significant digits and 6 - szDecimals decimals. */
export function formatHyperLiquidPrice({ price, szDecimals }: { price: number | string; szDecimals: number }): string {
  const exact = readExact(price);
  if (!exact) throw perpsError(PERPS_ERROR_CODES.ORDER_PRICE_POSITIVE);
  if (exact.isInteger()) return exact.toFixed();
  return exact.decimalPlaces(priceDecimals({ price: exact, szDecimals }), BigNumber.ROUND_HALF_UP).toFixed();
}

/** The smallest price step at this price. */
export function getPriceTick(price: number, szDecimals: number): number {
  return Number(`1e-${priceDecimals({ price: new BigNumber(String(price)), szDecimals })}`);
}

/** Leading zeros do not count, so a coin worth less than a cent keeps its 5 significant digits. */
function priceDecimals({ price, szDecimals }: { price: BigNumber; szDecimals: number }): number {
  const byFigures = MaxSignificantFigures - 1 - (price.e ?? 0);
  return Math.max(0, Math.min(byFigures, MaxPriceDecimals - szDecimals));
}

/** Formats a size with at most the market's decimals. Invalid input gives "0", which no order may have. */
export function formatHyperLiquidSize({ size, szDecimals }: { size: number | string; szDecimals: number }): string {
  const exact = readExact(size);
  return exact ? exact.decimalPlaces(szDecimals, BigNumber.ROUND_HALF_UP).toFixed() : '0';
}

/** The number of digits typed. Zeros after the decimal point count: 0.00123 has 5. */
export function countSignificantFigures(text: string): number {
  const typed = readTyped(text);
  if (!typed) return 0;
  const [whole, fraction] = splitPlain(typed);
  return fraction ? whole.length + fraction.length : whole.replace(/0+$/, '').length;
}

export function hasExceededSignificantFigures(text: string, limit: number = MaxSignificantFigures): boolean {
  const typed = readTyped(text);
  return Boolean(typed && !typed.isInteger() && countSignificantFigures(text) > limit);
}

/** Cuts a typed number to this many significant digits, but never its whole part. */
export function roundToSignificantFigures(text: string, limit: number = MaxSignificantFigures): string {
  const typed = readTyped(text);
  if (!typed) return text;
  const [whole] = splitPlain(typed);
  return typed.decimalPlaces(Math.max(0, limit - whole.length), BigNumber.ROUND_HALF_UP).toFixed();
}

/** Undefined for invalid numbers and those beyond a double's range: 1e999999999 written out would fill the memory. */
function readExact(value: number | string): BigNumber | undefined {
  const text = String(value).trim();
  return text && Number.isFinite(Number(text)) ? new BigNumber(text) : undefined;
}

/** Undefined for zero as well. */
function readTyped(text: string): BigNumber | undefined {
  const value = Number.parseFloat(text.replace(/[$,]/g, ''));
  return Number.isFinite(value) && value !== 0 ? new BigNumber(String(value)) : undefined;
}

function splitPlain(value: BigNumber): [whole: string, fraction: string] {
  const [whole = '', fraction = ''] = value.abs().toFixed().split('.');
  return [whole.replace(/^0+/, ''), fraction];
}
