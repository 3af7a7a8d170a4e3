/*
 * Weighs the network fee of a deposit against a year of its rewards and prepares the figures as
 * text. Amount and fee are turned from smallest units into decimal strings, `getYearlyReward`
 * works out the reward from the amount, and the result pairs the verdict with its display values.
 */
import { formatPercent, fromTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { EarnToken } from '../earnTokens/types';
import { getYearlyReward } from './getYearlyReward';

type Deposit = {
  token: Pick<EarnToken, 'decimals' | 'experience' | 'symbol' | 'tokenFiatRate'>;
  amountWei: bigint;
  feeWei: bigint;
};

// Analytics also receives these figures, so they are always in English format.
const inEnglish = (percent: number, options: Intl.NumberFormatOptions) => formatPercent(percent, options, 'en-US');

/** Whether the network fee of a stake exceeds its yearly rewards, with the figures to show. */
export function describeGasImpact({ token, amountWei, feeWei }: Deposit) {
  const { decimals, experience, symbol, tokenFiatRate } = token;
  const amount = fromTokenMinimalUnit(amountWei, decimals);
  const fee = fromTokenMinimalUnit(feeWei, decimals);
  // A missing rate counts as 0 in the figures, but `isHigh` then stays false; otherwise any fee
  // above zero would look too high.
  const reward = getYearlyReward(amount, experience.apr ?? '0');
  // A fee of 0.002 on an amount of 0.5 is 0.4 percent. At a rate of 3 the reward is 0.015, so that
  // fee is not high.
  const percentage = new BigNumber(fee).div(amount).times(100);
  return {
    isHigh: experience.apr !== undefined && reward.isLessThan(fee),
    params: {
      annualRewardsToken: `${reward.decimalPlaces(5).toFixed()} ${symbol}`,
      annualRewardsFiat: reward.times(tokenFiatRate).toFixed(2),
      annualRewardRate: inEnglish(Number(experience.apr ?? 0), { minimumFractionDigits: 1, maximumFractionDigits: 1 }),
      estimatedGasFee: fee.includes('.') ? fee : `${fee}.0`,
      estimatedGasFeePercentage: inEnglish(percentage.toNumber(), { useGrouping: false }),
    },
  };
}
