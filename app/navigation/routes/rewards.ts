import type { AreaRoutes } from './AreaRoutes';

const names = {
  REWARDS_CAMPAIGNS_VIEW: 'RewardsCampaignsView',
  REWARDS_CAMPAIGN_TOUR_STEP: 'RewardsCampaignTourStep',
  REWARDS_DASHBOARD: 'RewardsDashboard',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW: 'RewardsMoneyAccountSweepstakesCampaignDetailsView',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW: 'RewardsMoneyAccountSweepstakesCampaignWinningView',
  REWARDS_ONBOARDING_FLOW: 'RewardsOnboardingFlow',
  REWARDS_ONBOARDING_INTRO: 'RewardsOnboardingIntro',
  REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW: 'RewardsOndoCampaignDetailsView',
  REWARDS_ONDO_CAMPAIGN_WINNING_VIEW: 'RewardsOndoCampaignWinningView',
  REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW: 'RewardsPerpsTradingCampaignDetailsView',
  REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW: 'RewardsPerpsTradingCampaignWinningView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW: 'RewardsPredictThePitchCampaignDetailsView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW: 'RewardsPredictThePitchCampaignWinningView',
  REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW: 'RewardsSeasonOneCampaignDetailsView',
  REWARDS_VIEW: 'RewardsView',
  MODAL: {
    REWARDS_BOTTOM_SHEET_MODAL: 'ModalRewardsBottomSheetModal',
    REWARDS_CLAIM_BOTTOM_SHEET_MODAL: 'ModalRewardsClaimBottomSheetModal',
    REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET: 'ModalRewardsEndOfSeasonClaimBottomSheet',
    REWARDS_SELECT_SHEET: 'ModalRewardsSelectSheet',
  },
} as const;

export const rewardsRouteNames: AreaRoutes<typeof names> = { names };
