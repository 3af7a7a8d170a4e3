import type { VaultApyAverages } from '@nembra/earn-controller';
import { BigNumber } from 'bignumber.js';
import { formatPercent } from './formatPercent';

export type ApyData = {
  /** "3.1%" */
  apyPercentString: string;
  /** 0.031 */
  apyDecimal: number;
};

const NO_APY: ApyData = { apyPercentString: '0%', apyDecimal: 0 };

/** A pool's average rate of the last week. */
export function getApyData(averages: VaultApyAverages | undefined): ApyData {
  if (!averages) return NO_APY;
  const { oneWeek } = averages;
  return { apyPercentString: formatPercent(oneWeek), apyDecimal: new BigNumber(oneWeek).div(100).toNumber() };
}
