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
  /** Yearly rate in percent. Undefined while it is unknown. */
  apr?: string;
  /** The lending market of the token. */
  market?: LendingMarket;
  /** No new stakes are offered. What is staked can still be withdrawn. */
  isClosed?: boolean;
};

/** A token that can earn, or a receipt for staked or lent tokens, with the selected account's balance. */
export type EarnToken = TokenI & {
  chainId: string;
  ticker: string;
  /** In smallest units, as decimal text. */
  balanceMinimalUnit: string;
  /** "1.4081 ETH" */
  balanceFormatted: string;
  /** In the user's currency; 0 without a price. */
  balanceFiatNumber: number;
  /** Price of one token in the user's currency and in dollars; 0 when unknown. */
  tokenFiatRate: number;
  tokenUsdExchangeRate: number;
  experience: EarnExperience;
  /** True for a receipt of staked or lent tokens: it can be withdrawn, but not earn again. */
  isReceipt: boolean;
};

/** Which tokens a list contains. */
export type EarnTokenFilter = {
  /** Coins that can be staked. */
  includeNativeTokens: boolean;
  /** Staked coins. */
  includeStakingTokens: boolean;
  includeLendingTokens: boolean;
  /** Receipts for lent tokens. */
  includeReceiptTokens: boolean;
};

/** Identifies an earn token. The address of a native EVM coin may be any of its placeholders. */
export type EarnTokenKey = { address: string; chainId?: string; isStaked?: boolean };
