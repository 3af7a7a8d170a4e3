import type { TransactionPayFiatValue, TransactionPayTotals } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';

type Totals = TransactionPayTotals | undefined;

/**
 * Whether the user would now pay more, or receive less, than before. Changes of less than a cent do not count: the
 * network fee causes one at every other renewal.
 */
export function isWorsePrice(now: Totals, before: Totals): boolean {
  const arrives = toDollars(now?.targetAmount);
  // Some services only confirm the requested amount, and return no value of their own.
  const arrivesLess = arrives > 0 && arrives < toDollars(before?.targetAmount);
  return arrivesLess || toDollars(now?.total) > toDollars(before?.total);
}

const toDollars = (value: TransactionPayFiatValue | undefined) => Number(new BigNumber(value?.usd ?? 0).toFixed(2));
