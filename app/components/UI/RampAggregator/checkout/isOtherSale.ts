import type { Order, Quote } from '@nembra/on-ramp-sdk';
import { BigNumber } from 'bignumber.js';

export type AskedSale = Pick<Quote, 'amountIn' | 'cryptoId'>;

/** Providers round the sold amount, so a small difference is allowed. */
const MOST_ROUNDED = 0.001;

/** Whether an order sells something other than requested. Some quotes name no amount. */
export function isOtherSale(
  { cryptoAmount, cryptoCurrency }: Pick<Order, 'cryptoAmount' | 'cryptoCurrency'>,
  { amountIn, cryptoId }: AskedSale,
): boolean {
  const asked = new BigNumber(amountIn);
  const difference = asked.minus(cryptoAmount).abs();
  return (
    cryptoCurrency.id.toLowerCase() !== cryptoId.toLowerCase() ||
    (asked.gt(0) && difference.gt(asked.times(MOST_ROUNDED)))
  );
}
