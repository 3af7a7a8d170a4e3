import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { GeolocationControllerActions } from '@nembra/geolocation-controller';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { CaipAccountId, InternalAccount } from '@nembra/primitives';
import type { RewardsDataServiceActions } from './RewardsDataService';
import type {
  Benefit,
  Campaign,
  CampaignOutcome,
  CampaignParticipantStatus,
  ClaimDetails,
  ClientVersionRequirements,
  DrawProof,
  FirstPredictOnUs,
  OndoActivityPage,
  OndoDeposits,
  OndoLeaderboard,
  OndoLeaderboardPosition,
  OndoPortfolio,
  OptInExtra,
  PaidStake,
  PerpsLeaderboard,
  PerpsLeaderboardPosition,
  PerpsVolume,
  PitchLeaderboard,
  PitchLeaderboardPosition,
  PitchPositions,
  PitchPrizePool,
  PointsBoost,
  PointsEstimate,
  PointsEstimateRequest,
  PointsEvent,
  PointsEventsPage,
  PointsEventsRequest,
  RewardsSession,
  SeasonMetadata,
  SeasonTier,
  SweepstakesPrizePool,
  SweepstakesStats,
  TivraTokenReward,
  UnlockedReward,
  VipDashboard,
  VipEquityMultiplier,
  VipRefereeDashboard,
  VipTransactionsPage,
} from './records';

export const REWARDS_CONTROLLER_NAME = 'RewardsController';

type Fetched = {
  /** In milliseconds. */
  lastFetched: number;
};
/** A cached answer. */
type Cached<Answer> = Answer & Fetched;

export type RewardsAccountState = {
  account: CaipAccountId;
  /** False if the back end said that the account is not in the programme. */
  hasOptedIn: boolean | null;
  subscriptionId: string | null;
  perpsFeeDiscount: number | null;
  lastPerpsDiscountRateFetched: number | null;
  /** When the back end last confirmed the status, in milliseconds. */
  lastFreshOptInStatusCheck: number | null;
};

export type RewardsSubscription = RewardsSession['subscription'];

/** A season with its dates in milliseconds. */
export type SeasonRecord = Cached<
  Omit<SeasonMetadata, 'startDate' | 'endDate'> & { startDate: number; endDate: number }
>;

export type TierStatus = {
  currentTier: SeasonTier | null;
  nextTier: SeasonTier | null;
  nextTierPointsNeeded: number | null;
};
/** Times are in milliseconds. */
export type SeasonStatusRecord = Cached<{
  season: Omit<SeasonRecord, 'lastFetched'>;
  balance: { total: number; updatedAt: number | null };
  tier: TierStatus;
}>;

export type ReferralDetails = Cached<{
  referralCode: string;
  totalReferees: number;
  referredByCode: string | null;
  isVipReferee: boolean;
  referredByVipCode: string | null;
}>;

export type StoredPointsEventsPage = Omit<PointsEventsPage, 'results'> & {
  results: (Omit<PointsEvent, 'updatedAt'> & { updatedAt: number })[];
};

export type BenefitsRecord = Cached<{ benefits: Benefit[]; limit: number }>;
export type NotFound = { notFound: true } & Fetched;
export type PointsEstimateRecord = { timestamp: number; request: PointsEstimateRequest; result: PointsEstimate };

/** Map keys: a `subscription` id, or that id combined with a `season`, `campaign` or `type` by `buildKey`. */
export type RewardsControllerState = {
  /** The account whose rewards are shown. */
  activeAccount: RewardsAccountState | null;
  accounts: Record<CaipAccountId, RewardsAccountState>;
  subscriptions: Record<string, RewardsSubscription>;
  subscriptionBenefits: Record<string, BenefitsRecord>;
  vipDashboard: Record<string, Cached<VipDashboard>>;
  vipRefereeDashboard: Record<string, Cached<VipRefereeDashboard>>;
  vipPerpsFees: Record<string, Cached<{ hyperliquidBuilderFeeBips: string | number }>>;
  vipTransactions: Record<string, Cached<VipTransactionsPage>>;
  /** Keys: "current", "previous" and the season's id. */
  seasons: Record<string, SeasonRecord>;
  subscriptionReferralDetails: Record<string, ReferralDetails>;
  seasonStatuses: Record<string, SeasonStatusRecord>;
  activeBoosts: Record<string, Cached<{ boosts: PointsBoost[] }>>;
  unlockedRewards: Record<string, Cached<{ rewards: UnlockedReward[] }>>;
  pointsEvents: Record<string, StoredPointsEventsPage>;
  offDeviceSubscriptionAccounts: Record<string, Cached<{ accounts: string[] }>>;
  campaigns: Record<string, Cached<{ campaigns: Campaign[] }>>;
  campaignParticipantStatus: Record<string, Cached<CampaignParticipantStatus>>;
  ondoCampaignLeaderboard: Record<string, Cached<OndoLeaderboard>>;
  ondoCampaignLeaderboardPositions: Record<string, Cached<OndoLeaderboardPosition> | NotFound>;
  ondoCampaignPortfolio: Record<string, Cached<OndoPortfolio>>;
  ondoCampaignActivity: Record<string, Cached<OndoActivityPage>>;
  ondoCampaignDeposits: Record<string, Cached<OndoDeposits>>;
  perpsTradingCampaignLeaderboard: Record<string, Cached<PerpsLeaderboard>>;
  perpsTradingCampaignLeaderboardPositions: Record<string, Cached<PerpsLeaderboardPosition> | NotFound>;
  perpsTradingCampaignVolume: Record<string, Cached<PerpsVolume>>;
  predictThePitchLeaderboard: Record<string, Cached<PitchLeaderboard>>;
  predictThePitchLeaderboardPositions: Record<string, Cached<PitchLeaderboardPosition> | NotFound>;
  predictThePitchPositions: Record<string, Cached<PitchPositions>>;
  predictThePitchPrizePool: Record<string, Cached<PitchPrizePool>>;
  moneyAccountSweepstakesStats: Record<string, Cached<SweepstakesStats>>;
  moneyAccountSweepstakesPrizePool: Record<string, Cached<SweepstakesPrizePool>>;
  moneyAccountSweepstakesDrawProof: Record<string, Cached<DrawProof>>;
  clientVersionRequirements: Cached<ClientVersionRequirements> | null;
  firstPredictOnUs: Cached<{ data: FirstPredictOnUs | null }> | null;
  /** Newest first. */
  pointsEstimateHistory: PointsEstimateRecord[];
  /** The back end that a developer has chosen. */
  rewardsEnvUrl: string | null;
};

export type LinkResult = { account: InternalAccount; success: boolean };
export type GeoRewardsMetadata = { geoLocation: string; optinAllowedForGeo: boolean };
/** Both lists follow the order of the request, whose entries are CAIP-10 ids or addresses of the wallet's accounts. */
export type OptInStatus = { ois: boolean[]; sids: (string | null)[] };
export type MoneyAccountBinding = 'bound' | 'conflict';
type VipTransactionsRequest = { subscriptionId: string; type: string; cursor?: string | null; forceFresh?: boolean };
type OndoActivityRequest = { campaignId: string; subscriptionId: string; cursor?: string | null; forceFresh?: boolean };

/**
 * The operations for screens and sagas, as "RewardsController:<method>". While basic functionality is off, nothing is
 * requested or signed: reads return nothing, and changes throw "Rewards are not enabled".
 */
export type RewardsControllerMethods = {
  isRewardsFeatureEnabled(): boolean;
  isVipFeatureEnabled(): boolean;
  isFirstPredictOnUsFeatureEnabled(): boolean;

  // Accounts and their subscription
  isOptInSupported(account: InternalAccount): boolean;
  getOptInStatus(request: { addresses: string[] }): Promise<OptInStatus>;
  /**
   * The subscription that is shown, and that further accounts are linked to. Null if there is none; throws while that
   * is unknown.
   */
  getCandidateSubscriptionId(): Promise<string | null>;
  /**
   * Opts in the accounts of one group, and returns the subscription's id. If it fails, the error's cause is the last
   * refusal.
   */
  optIn(accounts: InternalAccount[], extra?: OptInExtra): Promise<string | null>;
  linkAccountsToSubscriptionCandidate(accounts: InternalAccount[]): Promise<LinkResult[]>;
  /** Without `finalise`, call `announceLinkedAccounts` after the last account. */
  linkAccountToSubscriptionCandidate(account: InternalAccount, finalise?: boolean): Promise<boolean>;
  announceLinkedAccounts(): void;
  /** Accounts of the subscription on other devices, as CAIP-10 ids. */
  getOffDeviceSubscriptionAccounts(subscriptionId: string): Promise<string[]>;
  /** Closes the subscription for all its accounts. False if that failed. */
  optOut(subscriptionId: string): Promise<boolean>;
  logout(): Promise<void>;
  /** Deletes all data and access tokens. */
  resetAll(): Promise<void>;
  /**
   * For developers' builds: switches the back end, after logging out and deleting all tokens. Null restores the build's
   * own URL.
   */
  changeRewardsEnvUrl(url: string | null): Promise<void>;

  // Seasons, points and referrals
  /** Throws if there is no such season, for example between two seasons. */
  getSeasonMetadata(kind?: 'current' | 'previous'): Promise<SeasonRecord | null>;
  getSeasonStatus(subscriptionId: string, seasonId: string): Promise<SeasonStatusRecord | null>;
  hasActiveSeason(): Promise<boolean>;
  getPointsEvents(request: PointsEventsRequest): Promise<PointsEventsPage>;
  getPointsEventsIfChanged(request: PointsEventsRequest): Promise<PointsEventsPage>;
  hasPointsEventsChanged(request: PointsEventsRequest): Promise<boolean>;
  getPointsEventsLastUpdated(request: PointsEventsRequest): Promise<Date | null>;
  estimatePoints(request: PointsEstimateRequest): Promise<PointsEstimate>;
  getReferralDetails(subscriptionId: string): Promise<ReferralDetails | null>;
  validateReferralCode(code: string): Promise<{ valid: boolean; isVipCode: boolean }>;
  validateBonusCode(code: string, subscriptionId: string): Promise<boolean>;
  applyReferralCode(referralCode: string, subscriptionId: string): Promise<void>;
  applyBonusCode(bonusCode: string, subscriptionId: string): Promise<void>;
  getActivePointsBoosts(seasonId: string, subscriptionId: string): Promise<PointsBoost[]>;
  getUnlockedRewards(seasonId: string, subscriptionId: string): Promise<UnlockedReward[]>;
  claimReward(rewardId: string, subscriptionId: string, details?: ClaimDetails): Promise<void>;
  getSeasonOneTivraRewardTokens(subscriptionId: string): Promise<TivraTokenReward>;
  getGeoRewardsMetadata(): Promise<GeoRewardsMetadata>;

  // VIP, benefits and versions
  /** The discount on the fee, in basis points of it; null if unknown. */
  getPerpsDiscountForAccount(caipAccountId: string, baseFeeBips: number): Promise<number | null>;
  getVipTierForAccount(caipAccountId: string): Promise<number | null>;
  getVipTransactions(request: VipTransactionsRequest): Promise<VipTransactionsPage>;
  getVipTransactionsIfChanged(subscriptionId: string, type: string): Promise<VipTransactionsPage>;
  hasVipTransactionsChanged(subscriptionId: string, type: string): Promise<boolean>;
  getVIPDashboard(subscriptionId: string): Promise<Cached<VipDashboard> | null>;
  getVipRefereeDashboard(subscriptionId: string): Promise<Cached<VipRefereeDashboard> | null>;
  /** The factor on a member's points for holding this many dollars in kUSD. */
  getVipEquityMultiplier(subscriptionId: string, equityUsd: string): Promise<VipEquityMultiplier | null>;
  getBenefits(subscriptionId: string, limit: number): Promise<BenefitsRecord>;
  postBenefitImpression(
    subscriptionId: string,
    benefitId: number,
    benefitType: string,
    walletAddress?: string,
  ): Promise<void>;
  getClientVersionRequirements(): Promise<ClientVersionRequirements>;

  // Campaigns
  getCampaigns(subscriptionId: string): Promise<Campaign[]>;
  optInToCampaign(campaignId: string, subscriptionId: string): Promise<CampaignParticipantStatus>;
  getCampaignParticipantStatus(campaignId: string, subscriptionId: string): Promise<CampaignParticipantStatus>;
  registerMoneyAccountBinding(moneyAccountAddress: string, subscriptionId: string): Promise<MoneyAccountBinding>;
  getOndoCampaignLeaderboard(campaignId: string): Promise<OndoLeaderboard>;
  getOndoCampaignLeaderboardPosition(
    campaignId: string,
    subscriptionId: string,
  ): Promise<OndoLeaderboardPosition | null>;
  getOndoCampaignDeposits(campaignId: string): Promise<OndoDeposits>;
  getOndoCampaignPortfolioPosition(campaignId: string, subscriptionId: string): Promise<OndoPortfolio | null>;
  getOndoCampaignActivity(request: OndoActivityRequest): Promise<OndoActivityPage>;
  getActivityIfChanged(campaignId: string, subscriptionId: string): Promise<OndoActivityPage>;
  getActivityLastUpdated(campaignId: string, subscriptionId: string): Promise<Date | null>;
  hasActivityChanged(campaignId: string, subscriptionId: string): Promise<boolean>;
  /** The outcome methods never throw: null if the outcome is unknown. */
  getOndoCampaignParticipantOutcome(campaignId: string, subscriptionId: string): Promise<CampaignOutcome | null>;
  getPerpsTradingCampaignLeaderboard(campaignId: string): Promise<PerpsLeaderboard>;
  getPerpsTradingCampaignLeaderboardPosition(
    campaignId: string,
    subscriptionId: string,
  ): Promise<PerpsLeaderboardPosition | null>;
  getPerpsTradingCampaignVolume(campaignId: string): Promise<PerpsVolume>;
  getPerpsTradingCampaignParticipantOutcome(
    campaignId: string,
    subscriptionId: string,
  ): Promise<CampaignOutcome | null>;
  getPredictThePitchLeaderboard(campaignId: string): Promise<PitchLeaderboard>;
  getPredictThePitchLeaderboardPosition(
    campaignId: string,
    subscriptionId: string,
  ): Promise<PitchLeaderboardPosition | null>;
  getPredictThePitchPositions(campaignId: string, subscriptionId: string): Promise<PitchPositions | null>;
  getPredictThePitchParticipantOutcome(campaignId: string, subscriptionId: string): Promise<CampaignOutcome | null>;
  getPredictThePitchPrizePool(campaignId: string): Promise<PitchPrizePool>;
  getMoneyAccountSweepstakesStatsMe(campaignId: string, subscriptionId: string): Promise<SweepstakesStats>;
  getMoneyAccountSweepstakesPrizePool(campaignId: string): Promise<SweepstakesPrizePool>;
  getMoneyAccountSweepstakesDrawProof(campaignId: string): Promise<DrawProof | null>;
  getMoneyAccountSweepstakesParticipantOutcome(
    campaignId: string,
    subscriptionId: string,
  ): Promise<CampaignOutcome | null>;

  // The first prediction that the programme pays
  getFirstPredictOnUs(): Promise<FirstPredictOnUs | null>;
  /**
   * Lets the programme pay the stake, once, to the member's account for predictions. A repeated request returns the
   * same payment, so a lost answer does no harm. If the returned `attemptId` is not the requested one, the stake was
   * paid for an earlier attempt and may be spent. `owner` signs for the account.
   */
  payFirstPredictionStake(request: {
    attemptId: string;
    owner: InternalAccount;
    predictAccountAddress: string;
    subscriptionId: string;
  }): Promise<PaidStake>;
};

type CampaignEvent = { campaignId: string; subscriptionId: string };

export type RewardsControllerActions =
  | ControllerGetStateAction<typeof REWARDS_CONTROLLER_NAME, RewardsControllerState>
  | ActionsOf<typeof REWARDS_CONTROLLER_NAME, RewardsControllerMethods>;
export type RewardsControllerEvents =
  | ControllerStateChangeEvent<typeof REWARDS_CONTROLLER_NAME, RewardsControllerState>
  | EventsOf<
      typeof REWARDS_CONTROLLER_NAME,
      {
        accountLinked: [{ subscriptionId: string; account: CaipAccountId }];
        balanceUpdated: [{ seasonId: string; subscriptionId: string }];
        rewardClaimed: [{ rewardId: string; subscriptionId: string }];
        campaignOptedIn: [CampaignEvent];
        leaderboardPositionInvalidated: [CampaignEvent];
        portfolioPositionInvalidated: [CampaignEvent];
      }
    >;

export type RewardsControllerMessenger = Messenger<
  typeof REWARDS_CONTROLLER_NAME,
  | RewardsControllerActions
  | RewardsDataServiceActions
  | AccountTreeControllerActions
  | AccountsControllerActions
  | GeolocationControllerActions
  | KeyringControllerActions,
  | RewardsControllerEvents
  | AccountsControllerEvents
  | AccountTreeControllerEvents
  | KeyringControllerEvents
  | ConnectivityControllerEvents
>;
