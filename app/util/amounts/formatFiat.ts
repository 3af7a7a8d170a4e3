import { getCurrencyDigits } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { formatIsoCurrency } from './formatIsoCurrency';

/** The fiat value of an amount that has no known price. */
export const FIAT_UNAVAILABLE = null;

const HUNDREDTHS = 2;

/**
 * Writes an amount of money in the user's or a given currency: "$1,234.50", "$12", "<$0.01", "¥1,235". Use this for
 * every sum that people read; `formatAmount` writes tokens, and `formatTokenPrice` the price of one. Perps, predictions
 * and the money account round by rules of their own: `formatPerpsFiat`, `formatPrice` of the predict controller and
 * `moneyFormatFiat`. A currency without hundredths keeps its own digits, whatever `fractionDigits` says. An unknown
 * currency code is written after the number.
 */
export function formatFiat(value: BigNumber, currency: string, fractionDigits?: number): string {
  const ownDigits = getCurrencyDigits(currency);
  const smallest = new BigNumber(1).shiftedBy(-ownDigits);
  const isTiny = value.isGreaterThan(0) && value.isLessThan(smallest);
  const number = (isTiny ? smallest : value).toFixed();
  const fixedDigits = ownDigits === HUNDREDTHS ? fractionDigits : ownDigits;
  const digits =
    fractionDigits === undefined
      ? { minimumFractionDigits: value.isInteger() ? 0 : ownDigits }
      : { minimumFractionDigits: fixedDigits, maximumFractionDigits: fixedDigits };
  return `${isTiny ? '<' : ''}${formatIsoCurrency(number, currency, digits) ?? `${number} ${currency}`}`;
}
