import type { InferOutput } from 'valibot';
import type * as schemas from './schemas';

export type RewardsSession = InferOutput<typeof schemas.SessionSchema>;
export type SeasonMetadata = InferOutput<typeof schemas.SeasonMetadataSchema>;
export type SeasonState = InferOutput<typeof schemas.SeasonStateSchema>;
export type PointsEventsPage = InferOutput<typeof schemas.PointsEventsPageSchema>;
export type TivraTokenReward = InferOutput<typeof schemas.TivraTokensSchema>;
export type PointsEstimate = InferOutput<typeof schemas.PointsEstimateSchema>;
export type VipFees = InferOutput<typeof schemas.VipFeesSchema>;
export type VipDashboard = InferOutput<typeof schemas.VipDashboardSchema>;
export type VipRefereeDashboard = InferOutput<typeof schemas.VipRefereeDashboardSchema>;
export type VipEquityMultiplier = InferOutput<typeof schemas.VipEquityMultiplierSchema>;
export type VipTransactionsPage = InferOutput<typeof schemas.VipTransactionsPageSchema>;
export type Campaign = InferOutput<typeof schemas.CampaignSchema>;
export type CampaignParticipantStatus = InferOutput<typeof schemas.CampaignParticipantStatusSchema>;
export type OndoLeaderboard = InferOutput<typeof schemas.OndoLeaderboardSchema>;
export type OndoLeaderboardPosition = InferOutput<typeof schemas.OndoLeaderboardPositionSchema>;
export type OndoDeposits = InferOutput<typeof schemas.OndoDepositsSchema>;
export type OndoPortfolio = InferOutput<typeof schemas.OndoPortfolioSchema>;
export type OndoActivityPage = InferOutput<typeof schemas.OndoActivityPageSchema>;
export type PerpsLeaderboard = InferOutput<typeof schemas.PerpsLeaderboardSchema>;
export type PerpsLeaderboardPosition = InferOutput<typeof schemas.PerpsLeaderboardPositionSchema>;
export type PerpsVolume = InferOutput<typeof schemas.PerpsVolumeSchema>;
export type PitchLeaderboard = InferOutput<typeof schemas.PitchLeaderboardSchema>;
export type PitchLeaderboardPosition = InferOutput<typeof schemas.PitchLeaderboardPositionSchema>;
export type PitchPositions = InferOutput<typeof schemas.PitchPositionsSchema>;
export type PitchPrizePool = InferOutput<typeof schemas.PitchPrizePoolSchema>;
export type SweepstakesStats = InferOutput<typeof schemas.SweepstakesStatsSchema>;
export type SweepstakesPrizePool = InferOutput<typeof schemas.SweepstakesPrizePoolSchema>;
export type ClientVersionRequirements = InferOutput<typeof schemas.ClientVersionRequirementsSchema>;
export type PaidStake = InferOutput<typeof schemas.PaidStakeSchema>;

export type DrawProof = NonNullable<InferOutput<typeof schemas.DrawProofSchema>>;
export type CampaignOutcome = NonNullable<InferOutput<typeof schemas.CampaignOutcomeSchema>>;
export type FirstPredictOnUs = NonNullable<InferOutput<typeof schemas.FirstPredictOnUsSchema>>;
export type UnlockedReward = NonNullable<InferOutput<typeof schemas.UnlockedRewardsSchema>>[number];
export type PointsBoost = InferOutput<typeof schemas.PointsBoostsSchema>['boosts'][number];
export type Benefit = InferOutput<typeof schemas.BenefitsSchema>['benefits'][number];

export type PointsEvent = PointsEventsPage['results'][number];
export type SeasonTier = SeasonMetadata['tiers'][number];
export type SeasonReward = SeasonTier['rewards'][number];
export type SeasonActivityType = SeasonMetadata['activityTypes'][number];
export type SeasonWayToEarn = SeasonMetadata['waysToEarn'][number];
export type VipTier = VipDashboard['tiers'][number];
export type VipTransaction = VipTransactionsPage['results'][number];
export type OndoPosition = OndoPortfolio['positions'][number];
export type OndoActivity = OndoActivityPage['results'][number];
export type PerpsLeaderboardEntry = PerpsLeaderboard['entries'][number];
export type PitchLeaderboardEntry = PitchLeaderboard['entries'][number];
export type PitchPosition = PitchPositions['openPositions'][number];

/** Proves that the user owns an account: the signature of "rewards,<address>,<timestamp>". */
export type AccountProof = {
  /** The address as the wallet stores it. */
  account: string;
  /** In whole seconds. */
  timestamp: number;
  signature: string;
};
/** Optional data of an opt-in. */
export type OptInExtra = { referralCode?: string };

export type PointsEstimateRequest = {
  /** For example "PERPS", "SWAP" or "PREDICT". */
  activityType: string;
  /** A CAIP-10 id. */
  account: string;
  /** For perps: `perpsContext` with `type`, `usdFeeValue` and `coin`. */
  activityContext: Record<string, unknown>;
};

export type PointsEventsRequest = {
  seasonId: string;
  subscriptionId: string;
  cursor?: string | null;
  type?: string;
};

/** The data for a claim: `recipientAddress` for Tivra tokens, `email` and `telegramHandle` for the metal card. */
export type ClaimDetails = {
  data?: { recipientAddress?: string; email?: string; telegramHandle?: string; [field: string]: string | undefined };
};
