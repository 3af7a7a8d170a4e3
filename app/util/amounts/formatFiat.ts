import { BigNumber } from 'bignumber.js';
import { formatIsoCurrency } from './formatIsoCurrency';

/** The fiat value of an amount that has no known price. */
export const FIAT_UNAVAILABLE = null;

const ONE_CENT = new BigNumber('0.01');

/**
 * Writes an amount of money in the user's or a given currency: "$1,234.50", "$12", "<$0.01". Use this for every sum
 * that people read; `formatAmount` writes tokens. Perps, predictions and the money account round by rules of their own:
 * `formatPerpsFiat`, `formatPrice` of the predict controller and `moneyFormatFiat`. An unknown currency code is written
 * after the number.
 */
export function formatFiat(value: BigNumber, currency: string, fractionDigits?: number): string {
  const isTiny = value.isGreaterThan(0) && value.isLessThan(ONE_CENT);
  const number = (isTiny ? ONE_CENT : value).toFixed();
  const digits =
    fractionDigits === undefined
      ? { minimumFractionDigits: value.isInteger() ? 0 : 2 }
      : { minimumFractionDigits: fractionDigits, maximumFractionDigits: fractionDigits };
  return `${isTiny ? '<' : ''}${formatIsoCurrency(number, currency, digits) ?? `${number} ${currency}`}`;
}
