import type { LendingMarket } from '@nembra/earn-controller';
import type { TokenI } from '~/util/assets';

export const EARN_EXPERIENCES = {
  POOLED_STAKING: 'POOLED_STAKING',
  TRX_STAKING: 'TRX_STAKING',
  STABLECOIN_LENDING: 'STABLECOIN_LENDING',
} as const;
export type EarnExperienceType = (typeof EARN_EXPERIENCES)[keyof typeof EARN_EXPERIENCES];

export type EarnExperience = {
  type: EarnExperienceType;
  /** What it earns in a year, in percent. Absent while nobody knows. */
  apr?: string;
  /** Where it is lent. */
  market?: LendingMarket;
};

/** A token that can earn, or one that stands for what earns already, with what the selected account has of it. */
export type EarnToken = TokenI & {
  chainId: string;
  ticker: string;
  /** In smallest units, as decimal text. */
  balanceMinimalUnit: string;
  /** "1.4081 ETH" */
  balanceFormatted: string;
  /** In the user's currency; 0 without a price. */
  balanceFiatNumber: number;
  /** What one whole token costs, in the user's currency and in dollars; 0 without a price. */
  tokenFiatRate: number;
  tokenUsdExchangeRate: number;
  experience: EarnExperience;
  /** It stands for what has been staked or lent: it can be taken back, and not earn again. */
  isReceipt: boolean;
};

/** Which tokens a list has. */
export type EarnTokenFilter = {
  /** Coins that can be staked. */
  includeNativeTokens: boolean;
  /** What is staked. */
  includeStakingTokens: boolean;
  includeLendingTokens: boolean;
  /** What is lent. */
  includeReceiptTokens: boolean;
};

/** What tells an earn token from others. An EVM coin may come with any address that stands for it. */
export type EarnTokenKey = { address: string; chainId?: string; isStaked?: boolean };
