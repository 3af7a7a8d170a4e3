import { fromTokenMinimalUnit } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type { EarnToken } from '../earnTokens/types';
import { getYearlyReward } from './getYearlyReward';

type Deposit = {
  token: Pick<EarnToken, 'decimals' | 'experience' | 'symbol' | 'tokenFiatRate'>;
  amountWei: bigint;
  feeWei: bigint;
};

/** Whether the network fee of a stake takes more than the stake earns in a year, with the figures that tell it. */
export function describeGasImpact({ token, amountWei, feeWei }: Deposit) {
  const { decimals, experience, symbol, tokenFiatRate } = token;
  const amount = fromTokenMinimalUnit(amountWei, decimals);
  const fee = fromTokenMinimalUnit(feeWei, decimals);
  const reward = getYearlyReward(amount, experience.apr ?? '0');
  const percentage = new BigNumber(fee).div(amount).times(100);
  return {
    isHigh: experience.apr !== undefined && reward.isLessThan(fee),
    params: {
      annualRewardsToken: `${reward.decimalPlaces(5).toFixed()} ${symbol}`,
      annualRewardsFiat: reward.times(tokenFiatRate).toFixed(2),
      annualRewardRate: `${new BigNumber(experience.apr ?? 0).toFixed(1)}%`,
      estimatedGasFee: fee.includes('.') ? fee : `${fee}.0`,
      estimatedGasFeePercentage: `${percentage.decimalPlaces(2).toFixed()}%`,
    },
  };
}
