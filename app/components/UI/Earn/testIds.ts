export const EarnSelectorsIDs = {
  SECTION: 'earn-section',
  STAKE_BUTTON: 'stake-button',
  RATE_INFO: 'earn-rate-info',
  STAKED_BALANCE: 'staked-balance',
  UNSTAKE_BUTTON: 'unstake-button',
  STAKE_MORE_BUTTON: 'stake-more-button',
  WITHDRAW_BUTTON: 'earn-withdraw-button',
  CLAIM_BUTTON: 'claim-staked-button',
  CLAIM_BANNER: 'claim-banner',
  EARNINGS: 'earnings',
} as const;

export const TronUnstakedBannerTestIds = {
  BANNER_DESCRIPTION: 'tron-unstaked-banner-description',
  CLAIM_BUTTON: 'tron-unstaked-banner-button',
} as const;
export const TronStakingButtonsTestIds = {
  UNSTAKE_BUTTON: 'tron-staking-unstake-button',
  STAKE_MORE_BUTTON: 'tron-staking-stake-more-button',
} as const;
export const TronStakingCtaTestIds = {
  CONTAINER: 'tron-staking-cta',
  EARN_BUTTON: 'tron-staking-cta-earn-button',
} as const;
export const TronErrorsBannerTestIds = { CONTAINER: 'tron-errors-banner' } as const;
