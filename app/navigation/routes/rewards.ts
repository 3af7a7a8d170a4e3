import type { ButtonVariant, IconName } from '@nembra/design-system';
import type { AreaRoutes } from './AreaRoutes';
import type { NestedTarget } from './index';

const names = {
  REWARDS_CAMPAIGNS_VIEW: 'RewardsCampaignsView',
  REWARDS_CAMPAIGN_DRAW_VIEW: 'RewardsCampaignDrawView',
  REWARDS_CAMPAIGN_LEADERBOARD_VIEW: 'RewardsCampaignLeaderboardView',
  REWARDS_CAMPAIGN_MECHANICS_VIEW: 'RewardsCampaignMechanicsView',
  REWARDS_CAMPAIGN_PORTFOLIO_VIEW: 'RewardsCampaignPortfolioView',
  REWARDS_CAMPAIGN_TOUR_STEP: 'RewardsCampaignTourStep',
  REWARDS_DASHBOARD: 'RewardsDashboard',
  /** The stack of all rewards screens, inside the tab `REWARDS_VIEW`. */
  REWARDS_HOME: 'RewardsHome',
  REWARDS_ACTIVITY_VIEW: 'RewardsActivityView',
  REWARDS_BENEFITS_VIEW: 'RewardsBenefitsView',
  REWARDS_PREVIOUS_SEASON_VIEW: 'RewardsPreviousSeasonView',
  REWARDS_REFERRAL_VIEW: 'RewardsReferralView',
  REWARDS_SETTINGS_VIEW: 'RewardsSettingsView',
  REWARDS_VIP_VIEW: 'RewardsVipView',
  REWARDS_VIP_REFEREE_VIEW: 'RewardsVipRefereeView',
  REWARDS_VIP_TRANSACTIONS_VIEW: 'RewardsVipTransactionsView',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW: 'RewardsMoneyAccountSweepstakesCampaignDetailsView',
  REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW: 'RewardsMoneyAccountSweepstakesCampaignWinningView',
  REWARDS_ONBOARDING_FLOW: 'RewardsOnboardingFlow',
  REWARDS_ONBOARDING_INTRO: 'RewardsOnboardingIntro',
  REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW: 'RewardsOndoCampaignDetailsView',
  REWARDS_ONDO_CAMPAIGN_WINNING_VIEW: 'RewardsOndoCampaignWinningView',
  REWARDS_ONDO_TOKENS_VIEW: 'RewardsOndoTokensView',
  REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW: 'RewardsPerpsTradingCampaignDetailsView',
  REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW: 'RewardsPerpsTradingCampaignWinningView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW: 'RewardsPredictThePitchCampaignDetailsView',
  REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW: 'RewardsPredictThePitchCampaignWinningView',
  REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW: 'RewardsSeasonOneCampaignDetailsView',
  REWARDS_VIEW: 'RewardsView',
  MODAL: {
    REWARDS_OPT_IN_ACCOUNT_GROUP: 'ModalRewardsOptInAccountGroup',
    REWARDS_BOTTOM_SHEET_MODAL: 'ModalRewardsBottomSheetModal',
    REWARDS_CLAIM_BOTTOM_SHEET_MODAL: 'ModalRewardsClaimBottomSheetModal',
    REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET: 'ModalRewardsEndOfSeasonClaimBottomSheet',
    REWARDS_FIRST_PREDICTION_SHEET: 'ModalRewardsFirstPredictionSheet',
    REWARDS_SELECT_SHEET: 'ModalRewardsSelectSheet',
  },
} as const;

/** Callbacks are lost when the page reloads. The sheet's buttons then only close it. */
type SheetParams = {
  title: string;
  description: string;
  confirmAction: { label: string; onPress?: () => void; variant?: ButtonVariant; isDanger?: boolean };
  /** Called when the user presses the button with `cancelLabel`. */
  onCancel?: () => void;
  cancelLabel?: string;
};

type ClaimSheetParams = {
  title: string;
  icon: IconName;
  description: string;
  /** The web page where the reward can be claimed. */
  claimUrl?: string;
  showInput?: boolean;
  inputPlaceholder?: string;
  /** The id of the unlocked reward; absent while it is locked. */
  rewardId?: string;
  seasonRewardId: string;
  rewardType: string;
  isLocked: boolean;
  hasClaimed: boolean;
};

type EndOfSeasonClaimParams = {
  rewardId: string;
  seasonRewardId: string;
  title: string;
  description?: string;
  contactInfo?: string;
  rewardType: string;
  showEmail?: 'required' | 'optional';
  showTelegram?: 'optional';
  url?: string;
  showAccount?: boolean;
};

type CampaignParams = { campaignId: string };
type WinningParams = CampaignParams & { campaignName: string };

type Params = {
  [names.REWARDS_CAMPAIGN_DRAW_VIEW]: CampaignParams;
  [names.REWARDS_CAMPAIGN_LEADERBOARD_VIEW]: CampaignParams;
  [names.REWARDS_CAMPAIGN_MECHANICS_VIEW]: CampaignParams;
  [names.REWARDS_CAMPAIGN_PORTFOLIO_VIEW]: CampaignParams;
  [names.REWARDS_CAMPAIGN_TOUR_STEP]: CampaignParams;
  [names.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_DETAILS_VIEW]: CampaignParams;
  [names.REWARDS_MONEY_ACCOUNT_SWEEPSTAKES_CAMPAIGN_WINNING_VIEW]: WinningParams;
  [names.REWARDS_ONDO_CAMPAIGN_DETAILS_VIEW]: CampaignParams;
  [names.REWARDS_ONDO_CAMPAIGN_WINNING_VIEW]: WinningParams;
  [names.REWARDS_ONDO_TOKENS_VIEW]: CampaignParams & {
    /** Whether the selected asset is bought, or received in exchange for a current position. */
    mode: 'open_position' | 'swap';
    /** The id of the asset that is exchanged. */
    sourceAsset?: string;
  };
  [names.REWARDS_PERPS_TRADING_CAMPAIGN_DETAILS_VIEW]: CampaignParams;
  [names.REWARDS_PERPS_TRADING_CAMPAIGN_WINNING_VIEW]: WinningParams;
  [names.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_DETAILS_VIEW]: CampaignParams;
  [names.REWARDS_PREDICT_THE_PITCH_CAMPAIGN_WINNING_VIEW]: WinningParams;
  [names.REWARDS_SEASON_ONE_CAMPAIGN_DETAILS_VIEW]: CampaignParams;
  /** A code from a link only prefills the field. */
  [names.REWARDS_REFERRAL_VIEW]: { code?: string } | undefined;
  [names.REWARDS_VIEW]: NestedTarget | undefined;
  [names.MODAL.REWARDS_BOTTOM_SHEET_MODAL]: SheetParams;
  [names.MODAL.REWARDS_CLAIM_BOTTOM_SHEET_MODAL]: ClaimSheetParams;
  [names.MODAL.REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET]: EndOfSeasonClaimParams;
  [names.MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP]: { accountGroupId: string; isPrompt?: boolean };
  [names.MODAL.REWARDS_SELECT_SHEET]: {
    title: string;
    options: readonly { label: string; value: string; description?: string }[];
    selectedValue?: string | null;
    onSelect?: (value: string) => void;
  };
};

export const rewardsRouteNames: AreaRoutes<typeof names, Params> = { names };
