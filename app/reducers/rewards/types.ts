import type {
  CampaignParticipantStatus,
  DrawProof,
  OndoActivityPage,
  OndoDeposits,
  OndoLeaderboard,
  OndoLeaderboardPosition,
  OndoPortfolio,
  PerpsLeaderboard,
  PerpsLeaderboardPosition,
  PerpsVolume,
  PitchLeaderboard,
  PitchLeaderboardPosition,
  PitchPositions,
  PitchPrizePool,
  SeasonActivityType,
  SeasonTier,
  SeasonWayToEarn,
  SweepstakesPrizePool,
  SweepstakesStats,
  VipDashboard,
  VipRefereeDashboard,
  VipTransaction,
} from '@nembra/rewards-controller';

export const OnboardingStep = {
  INTRO_MODAL: 'INTRO_MODAL',
  INTRO: 'INTRO',
  STEP_1: 'STEP_1',
  STEP_2: 'STEP_2',
  STEP_3: 'STEP_3',
  STEP_4: 'STEP_4',
} as const;
export type OnboardingStep = (typeof OnboardingStep)[keyof typeof OnboardingStep];

/** Loaded data of a campaign. */
export type CampaignResource<Data> = { data: Data | null; loading: boolean; error: boolean };
/** Also holds the tier that the screen shows. */
export type OndoLeaderboardResource = CampaignResource<OndoLeaderboard> & { selectedTier: string | null };

/** The type of each kind of campaign data. In `RewardsState`, each kind is a map by campaign id. */
export type CampaignResources = {
  ondoCampaignLeaderboards: OndoLeaderboard;
  ondoCampaignLeaderboardPositions: OndoLeaderboardPosition;
  ondoCampaignPortfolio: OndoPortfolio;
  ondoCampaignActivity: OndoActivityPage;
  ondoCampaignDeposits: OndoDeposits;
  perpsTradingCampaignLeaderboards: PerpsLeaderboard;
  perpsTradingCampaignLeaderboardPositions: PerpsLeaderboardPosition;
  perpsTradingCampaignVolumes: PerpsVolume;
  predictThePitchLeaderboards: PitchLeaderboard;
  predictThePitchLeaderboardPositions: PitchLeaderboardPosition;
  predictThePitchPositions: PitchPositions;
  predictThePitchPrizePools: PitchPrizePool;
  moneyAccountSweepstakesStats: SweepstakesStats;
  moneyAccountSweepstakesPrizePools: SweepstakesPrizePool;
  moneyAccountSweepstakesDrawProofs: DrawProof;
};
export type CampaignResourceName = keyof CampaignResources;

export type BulkLinkState = {
  /** `interrupted` by the user, a lock or the end of the app; the run can be resumed. */
  status: 'idle' | 'running' | 'interrupted' | 'failed' | 'completed';
  /** The number of accounts to link; null until it is known. */
  total: number | null;
  linked: number;
  failed: number;
};

export type FirstPredictionOnUsInteraction = {
  skipped: boolean;
  marketId: string | null;
  outcome: string | null;
  /** Null without an order, and for an order whose result is unknown because the app ended. */
  orderStatus: 'confirmed' | 'executed' | 'failed' | null;
  predictAccountAddress: string | null;
  transactionHash: string | null;
};

export type VipTransactionsList = {
  results: VipTransaction[];
  cursor: string | null;
  hasMore: boolean;
  loading: boolean;
  error: boolean;
};

export type RewardsState = {
  // These fields are kept when another subscription is shown.
  activeTab: string | null;
  onboardingActiveStep: OnboardingStep;
  onboardingReferralCode: string | null;
  geoLocation: string | null;
  optinAllowedForGeo: boolean | null;
  optinAllowedForGeoLoading: boolean;
  optinAllowedForGeoError: boolean;
  hideCurrentAccountNotOptedInBanner: { accountGroupId: string; hide: boolean }[];
  hideUnlinkedAccountsBanner: boolean;
  bulkLink: BulkLinkState;
  /** By the key of `buildCampaignOutcomeToastCompositeKey`. */
  dismissedCampaignOutcomeToasts: Record<string, true>;
  /** By campaign. */
  subscribedCampaignReminders: Record<string, true>;
  firstPredictionOnUsInteraction: FirstPredictionOnUsInteraction;
  /** By subscription. */
  vipSplashAccepted: Record<string, true>;
  vipRefereeSplashAccepted: Record<string, true>;
  versionGuardMinimumMobileVersion: string | null;
  versionGuardLoading: boolean;
  versionGuardError: boolean;

  /** The id of the shown subscription, or the state of looking for it. */
  candidateSubscriptionId: string | null;

  seasonStatusLoading: boolean;
  seasonStatusError: string | null;
  seasonId: string | null;
  seasonName: string | null;
  seasonStartDate: Date | null;
  seasonEndDate: Date | null;
  seasonTiers: SeasonTier[];
  seasonActivityTypes: SeasonActivityType[];
  seasonWaysToEarn: SeasonWayToEarn[];
  balanceTotal: number | null;
  balanceUpdatedAt: Date | null;
  currentTier: SeasonTier | null;
  nextTier: SeasonTier | null;
  nextTierPointsNeeded: number | null;

  referralCode: string | null;
  refereeCount: number | null;
  referredByCode: string | null;
  isVipReferee: boolean;
  referredByVipCode: string | null;
  referralDetailsLoading: boolean;
  referralDetailsError: boolean;

  /** By the key of `buildSubscriptionCampaignCompositeKey`. */
  campaignParticipantStatuses: Record<string, CampaignParticipantStatus>;

  /** By subscription. */
  vipDashboard: Record<string, VipDashboard>;
  vipDashboardLoading: boolean;
  vipDashboardError: boolean;
  vipRefereeDashboard: Record<string, VipRefereeDashboard>;
  vipRefereeDashboardLoading: boolean;
  vipRefereeDashboardError: boolean;
  /** By the key of `buildSubscriptionVipTransactionCompositeKey`. */
  vipTransactions: Record<string, VipTransactionsList>;
} & {
  [Name in CampaignResourceName]: Record<
    string,
    Name extends 'ondoCampaignLeaderboards' ? OndoLeaderboardResource : CampaignResource<CampaignResources[Name]>
  >;
};
