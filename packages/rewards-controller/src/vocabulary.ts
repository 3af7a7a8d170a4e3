// These values are used by the back end and stored on phones: add new ones, but never change one.

export const CampaignType = {
  ONDO_HOLDING: 'ONDO_HOLDING',
  PERPS_TRADING: 'PERPS_TRADING',
  PREDICT_THE_PITCH: 'PREDICT_THE_PITCH',
  MONEY_ACCOUNT_SWEEPSTAKES: 'MONEY_ACCOUNT_SWEEPSTAKES',
  SEASON_1: 'SEASON_1',
} as const;
export type CampaignType = (typeof CampaignType)[keyof typeof CampaignType];

export const SeasonRewardType = {
  GENERIC: 'GENERIC',
  PERPS_DISCOUNT: 'PERPS_DISCOUNT',
  POINTS_BOOST: 'POINTS_BOOST',
  ALPHA_TUZO_INVITE: 'ALPHA_TUZO_INVITE',
  METAL_CARD: 'METAL_CARD',
  TIVRA_TOKENS: 'TIVRA_TOKENS',
  NANSEN: 'NANSEN',
  OTHERSIDE: 'OTHERSIDE',
} as const;
export type SeasonRewardType = (typeof SeasonRewardType)[keyof typeof SeasonRewardType];

export const RewardClaimStatus = { UNCLAIMED: 'UNCLAIMED', CLAIMED: 'CLAIMED' } as const;
export type RewardClaimStatus = (typeof RewardClaimStatus)[keyof typeof RewardClaimStatus];

/** The keys of an offer's texts in its `content`. */
export const FIRST_PREDICT_ON_US_CMS_KEYS = {
  splashSkip: 'splashSheet.skip',
  splashDescription: 'splashSheet.description',
  splashRegion: 'splashSheet.region',
  splashTermsApply: 'splashSheet.termsApply',
  tradeConfirm: 'tradeConfirm.confirm',
  tradePlaced: 'tradeConfirm.tradePlaced',
  tradeDescription: 'tradeConfirm.description',
} as const;
