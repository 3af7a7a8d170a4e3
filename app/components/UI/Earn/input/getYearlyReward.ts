import { BigNumber } from 'bignumber.js';

/** `apr` is in percent. */
export function getYearlyReward(amount: string, apr: string): BigNumber {
  return new BigNumber(amount).times(apr).div(100);
}
