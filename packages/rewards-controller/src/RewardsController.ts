import { BaseController, correctedNow, isYoungerThan, type StateMetadata } from '@nembra/controller-host';
import { type InternalAccount, parseCaipAccountId } from '@nembra/primitives';
import { isOptInSupported } from './accountProofs';
import { Changes } from './Changes';
import { isRewardsRefusal, NoSeasonError, SeasonNotFoundError } from './errors';
import { Membership, type RewardsPlatform } from './Membership';
import type {
  CampaignOutcome,
  CampaignParticipantStatus,
  ClaimDetails,
  ClientVersionRequirements,
  DrawProof,
  FirstPredictOnUs,
  OndoActivityPage,
  OptInExtra,
  PaidStake,
  PointsEstimate,
  PointsEstimateRequest,
  PointsEventsPage,
  PointsEventsRequest,
  TivraTokenReward,
  VipEquityMultiplier,
  VipFees,
  VipTransactionsPage,
} from './records';
import { toSeasonRecord, toSeasonStatusRecord } from './seasons';
import type { SubscriptionTokens } from './subscriptionTokens';
import {
  type GeoRewardsMetadata,
  type MoneyAccountBinding,
  REWARDS_CONTROLLER_NAME,
  type RewardsControllerMessenger,
  type RewardsControllerMethods,
  type RewardsControllerState,
  type StoredPointsEventsPage,
} from './types';
import { RewardClaimStatus } from './vocabulary';
import { wrapWithCache } from './wrapWithCache';

const MINUTE_MS = 60_000;
const FIVE_MINUTES_MS = 5 * MINUTE_MS;
const OUTCOME_MS = 10 * MINUTE_MS;
const VERSIONS_MS = 30 * MINUTE_MS;
const PROOF_MS = 60 * MINUTE_MS;
/** The back end reports a trade shortly before its balance includes it. */
const BALANCE_LAG_MS = 500;
/** How long the same event is not announced again. */
const ANNOUNCEMENT_PAUSE_MS = 5_000;
const MOST_ESTIMATES = 20;
const CAMPAIGNS_KEY = 'CAMPAIGNS_CACHE_KEY';
const UNKNOWN_LOCATION = 'UNKNOWN';

export const getRewardsControllerDefaultState = (): RewardsControllerState => ({
  activeAccount: null,
  accounts: {},
  subscriptions: {},
  subscriptionBenefits: {},
  vipDashboard: {},
  vipRefereeDashboard: {},
  vipPerpsFees: {},
  vipTransactions: {},
  seasons: {},
  subscriptionReferralDetails: {},
  seasonStatuses: {},
  activeBoosts: {},
  unlockedRewards: {},
  pointsEvents: {},
  offDeviceSubscriptionAccounts: {},
  campaigns: {},
  campaignParticipantStatus: {},
  ondoCampaignLeaderboard: {},
  ondoCampaignLeaderboardPositions: {},
  ondoCampaignPortfolio: {},
  ondoCampaignActivity: {},
  ondoCampaignDeposits: {},
  perpsTradingCampaignLeaderboard: {},
  perpsTradingCampaignLeaderboardPositions: {},
  perpsTradingCampaignVolume: {},
  predictThePitchLeaderboard: {},
  predictThePitchLeaderboardPositions: {},
  predictThePitchPositions: {},
  predictThePitchPrizePool: {},
  moneyAccountSweepstakesStats: {},
  moneyAccountSweepstakesPrizePool: {},
  moneyAccountSweepstakesDrawProof: {},
  clientVersionRequirements: null,
  firstPredictOnUs: null,
  pointsEstimateHistory: [],
  rewardsEnvUrl: null,
});
export const defaultRewardsControllerState = getRewardsControllerDefaultState();

// Membership and points are private, so they are left out of logs and snapshots.
const shown = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
const kept = { ...shown, persist: true };
const metadata: StateMetadata<RewardsControllerState> = {
  activeAccount: kept,
  accounts: kept,
  subscriptions: kept,
  subscriptionBenefits: shown,
  vipDashboard: shown,
  vipRefereeDashboard: shown,
  vipPerpsFees: kept,
  vipTransactions: shown,
  seasons: kept,
  subscriptionReferralDetails: kept,
  seasonStatuses: kept,
  activeBoosts: shown,
  unlockedRewards: shown,
  pointsEvents: shown,
  offDeviceSubscriptionAccounts: shown,
  campaigns: kept,
  campaignParticipantStatus: kept,
  ondoCampaignLeaderboard: shown,
  ondoCampaignLeaderboardPositions: shown,
  ondoCampaignPortfolio: shown,
  ondoCampaignActivity: shown,
  ondoCampaignDeposits: shown,
  perpsTradingCampaignLeaderboard: shown,
  perpsTradingCampaignLeaderboardPositions: shown,
  perpsTradingCampaignVolume: shown,
  predictThePitchLeaderboard: shown,
  predictThePitchLeaderboardPositions: shown,
  predictThePitchPositions: shown,
  predictThePitchPrizePool: shown,
  moneyAccountSweepstakesStats: shown,
  moneyAccountSweepstakesPrizePool: shown,
  moneyAccountSweepstakesDrawProof: shown,
  clientVersionRequirements: kept,
  firstPredictOnUs: kept,
  pointsEstimateHistory: shown,
  rewardsEnvUrl: kept,
};

const METHODS = [
  'announceLinkedAccounts',
  'applyBonusCode',
  'applyReferralCode',
  'changeRewardsEnvUrl',
  'claimReward',
  'estimatePoints',
  'getActivePointsBoosts',
  'getActivityIfChanged',
  'getActivityLastUpdated',
  'getBenefits',
  'getCampaignParticipantStatus',
  'getCampaigns',
  'getCandidateSubscriptionId',
  'getClientVersionRequirements',
  'getFirstPredictOnUs',
  'getGeoRewardsMetadata',
  'getMoneyAccountSweepstakesDrawProof',
  'getMoneyAccountSweepstakesParticipantOutcome',
  'getMoneyAccountSweepstakesPrizePool',
  'getMoneyAccountSweepstakesStatsMe',
  'getOffDeviceSubscriptionAccounts',
  'getOndoCampaignActivity',
  'getOndoCampaignDeposits',
  'getOndoCampaignLeaderboard',
  'getOndoCampaignLeaderboardPosition',
  'getOndoCampaignParticipantOutcome',
  'getOndoCampaignPortfolioPosition',
  'getOptInStatus',
  'getPerpsDiscountForAccount',
  'getPerpsTradingCampaignLeaderboard',
  'getPerpsTradingCampaignLeaderboardPosition',
  'getPerpsTradingCampaignParticipantOutcome',
  'getPerpsTradingCampaignVolume',
  'getPointsEvents',
  'getPointsEventsIfChanged',
  'getPointsEventsLastUpdated',
  'getPredictThePitchLeaderboard',
  'getPredictThePitchLeaderboardPosition',
  'getPredictThePitchParticipantOutcome',
  'getPredictThePitchPositions',
  'getPredictThePitchPrizePool',
  'getReferralDetails',
  'getSeasonMetadata',
  'getSeasonOneTivraRewardTokens',
  'getSeasonStatus',
  'getUnlockedRewards',
  'getVIPDashboard',
  'getVipEquityMultiplier',
  'getVipRefereeDashboard',
  'getVipTierForAccount',
  'getVipTransactions',
  'getVipTransactionsIfChanged',
  'hasActiveSeason',
  'hasActivityChanged',
  'hasPointsEventsChanged',
  'hasVipTransactionsChanged',
  'isFirstPredictOnUsFeatureEnabled',
  'isOptInSupported',
  'isRewardsFeatureEnabled',
  'isVipFeatureEnabled',
  'linkAccountToSubscriptionCandidate',
  'linkAccountsToSubscriptionCandidate',
  'logout',
  'optIn',
  'optInToCampaign',
  'optOut',
  'payFirstPredictionStake',
  'postBenefitImpression',
  'registerMoneyAccountBinding',
  'resetAll',
  'validateBonusCode',
  'validateReferralCode',
] as const satisfies readonly (keyof RewardsControllerMethods)[];

export type RewardsControllerOptions = {
  messenger: RewardsControllerMessenger;
  state?: Partial<RewardsControllerState>;
  /** Whether basic functionality is switched off. */
  isDisabled(): boolean;
  isVipDisabled(): boolean;
  isFirstPredictOnUsDisabled(): boolean;
  platform: RewardsPlatform;
  tokens: SubscriptionTokens;
  /** The regions where joining is not allowed, such as "JP" or "US-NY". */
  blockedRegions: readonly string[];
  /** Whether this build may use another back end of the programme. */
  canChangeEnvUrl: boolean;
};

/** The state's maps of cached answers, each with the time of its request. */
type CacheName = {
  [Name in keyof RewardsControllerState]: RewardsControllerState[Name] extends Record<string, { lastFetched: number }>
    ? Name
    : never;
}[keyof RewardsControllerState];
type CacheEntry = { lastFetched: number; notFound?: true };

type CachedRead<Answer> = {
  map: CacheName;
  key: string;
  ttl: number;
  /** The subscription that the answer belongs to; absent for public data. */
  subscriptionId?: string;
  /** Logged before the request. */
  note?: string;
  fetch(): Promise<Answer>;
  /** Caches that there is no data, instead of dropping the entry. */
  keepsMissing?: boolean;
};

type Scope = { subscriptionId: string; seasonId?: string; campaignId?: string };
type Outcomes = Map<string, { payload: CampaignOutcome | null; lastFetched: number }>;

/** The key of a subscription's data for one season or campaign. */
const buildKey = (subscriptionId: string, id: string) => `${subscriptionId}:${id}`;

/** The rewards programme. Access tokens of its subscriptions never enter the state. */
export class RewardsController
  extends BaseController<typeof REWARDS_CONTROLLER_NAME, RewardsControllerState, RewardsControllerMessenger>
  implements RewardsControllerMethods
{
  readonly #options: RewardsControllerOptions;
  readonly #membership: Membership;
  /** Counts dropped caches: an answer requested before a drop must not be stored. */
  readonly #dropped = new Changes();
  #readingCount = 0;
  /** The number of the newest stored request, by its place in the state. */
  readonly #keptReadings = new Map<string, number>();
  readonly #outcomes = {
    ondo: new Map() as Outcomes,
    perps: new Map() as Outcomes,
    pitch: new Map() as Outcomes,
    sweepstakes: new Map() as Outcomes,
  };
  readonly #missedProofs = new Map<string, number>();
  readonly #multipliers = new Map<string, { payload: VipEquityMultiplier; lastFetched: number }>();
  readonly #multiplierRequests = new Map<string, Promise<VipEquityMultiplier | null>>();
  readonly #vipFeeRequests = new Map<string, Promise<VipFees | 0>>();
  /** When a subscription was found to have no discount. Without this, each of its orders would wait for a request. */
  readonly #fullFees = new Map<string, number>();
  /** Claims that were sent but got no answer, each as its reward and its details. */
  readonly #unheardClaims = new Set<string>();
  readonly #bindings = new Map<string, MoneyAccountBinding>();
  /** The newest announced event of each season: its time, and when it was announced. */
  readonly #announcedEvents = new Map<string, { latest: number; at: number }>();
  #geoMetadata: GeoRewardsMetadata | undefined;

  constructor(options: RewardsControllerOptions) {
    const { messenger, state, platform, tokens } = options;
    super({
      name: REWARDS_CONTROLLER_NAME,
      metadata,
      messenger,
      state: { ...getRewardsControllerDefaultState(), ...state },
    });
    this.#options = options;
    this.#membership = new Membership({
      messenger,
      platform,
      tokens,
      isEnabled: () => this.isRewardsFeatureEnabled(),
      getState: () => this.state,
      update: (change) => this.#change(change),
      invalidate: (subscriptionId) => this.invalidateSubscriptionCache({ subscriptionId }),
    });
    messenger.registerMethodActionHandlers(this, METHODS);
    messenger.subscribe(
      'KeyringController:unlock',
      () => void this.handleAuthenticationTrigger('KeyringController unlocked'),
    );
    messenger.subscribe(
      'AccountTreeController:selectedAccountGroupChange',
      () => void this.handleAuthenticationTrigger('Account Group changed'),
    );
    messenger.subscribe('AccountsController:accountsRemoved', () => void this.#membership.forgetRemovedAccounts());
    messenger.subscribe(
      'ConnectivityController:stateChange',
      (status: string) => {
        if (status === 'online' && this.#membership.isUncertain)
          void this.handleAuthenticationTrigger('Network returned');
      },
      ({ connectivityStatus }) => connectivityStatus,
    );
  }

  isRewardsFeatureEnabled(): boolean {
    return !this.#options.isDisabled();
  }

  isVipFeatureEnabled(): boolean {
    return this.isRewardsFeatureEnabled() && !this.#options.isVipDisabled();
  }

  isFirstPredictOnUsFeatureEnabled(): boolean {
    return this.isRewardsFeatureEnabled() && !this.#options.isFirstPredictOnUsDisabled();
  }

  // Accounts and their subscription

  /** It never throws. */
  handleAuthenticationTrigger(reason: string): Promise<void> {
    return this.#membership.handleAuthenticationTrigger(reason);
  }

  isOptInSupported(account: InternalAccount): boolean {
    return isOptInSupported(account);
  }

  getOptInStatus(request: { addresses: string[] }) {
    return this.#membership.getOptInStatus(request);
  }

  getCandidateSubscriptionId(): Promise<string | null> {
    return this.#membership.getCandidateSubscriptionId();
  }

  optIn(accounts: InternalAccount[], extra?: OptInExtra): Promise<string | null> {
    return this.#membership.optIn(accounts, extra);
  }

  linkAccountsToSubscriptionCandidate(accounts: InternalAccount[]) {
    return this.#membership.linkAccountsToSubscriptionCandidate(accounts);
  }

  linkAccountToSubscriptionCandidate(account: InternalAccount, finalise?: boolean): Promise<boolean> {
    return this.#membership.linkAccountToSubscriptionCandidate(account, finalise);
  }

  announceLinkedAccounts(): void {
    this.#membership.announceLinkedAccounts();
  }

  async getOffDeviceSubscriptionAccounts(subscriptionId: string): Promise<string[]> {
    if (!this.isRewardsFeatureEnabled()) return [];
    const { accounts } = await this.#read({
      map: 'offDeviceSubscriptionAccounts',
      key: subscriptionId,
      ttl: FIVE_MINUTES_MS,
      subscriptionId,
      fetch: async () => {
        const ids = await this.messenger.call('RewardsDataService:getSubscriptionAccounts', subscriptionId);
        const toKey = (isEvm: boolean, address: string) => (isEvm ? address.toLowerCase() : address);
        const own = new Set(
          this.messenger.call('AccountsController:listMultichainAccounts').map(({ scopes, address }) =>
            toKey(
              scopes.some((scope) => scope.startsWith('eip155:')),
              address,
            ),
          ),
        );
        const isElsewhere = (id: string) => {
          const { address, chain } = parseCaipAccountId(id);
          return !own.has(toKey(chain.namespace === 'eip155', address));
        };
        return { accounts: ids.filter(isElsewhere) };
      },
    });
    return accounts;
  }

  optOut(subscriptionId: string): Promise<boolean> {
    return this.#membership.optOut(subscriptionId);
  }

  logout(): Promise<void> {
    return this.#membership.logout();
  }

  /** Also runs while basic functionality is off, because the stored data belongs to a removed wallet. */
  async resetAll(): Promise<void> {
    try {
      const forgotten = this.#membership.forgetAll();
      this.resetState();
      await forgotten;
      this.#log('RewardsController: Reset completed successfully');
    } catch (error) {
      this.#log('RewardsController: Reset failed to complete');
      throw error;
    }
  }

  resetState(): void {
    this.#dropped.note();
    for (const outcomes of Object.values(this.#outcomes)) outcomes.clear();
    this.#missedProofs.clear();
    this.#multipliers.clear();
    this.#multiplierRequests.clear();
    this.#fullFees.clear();
    const { rewardsEnvUrl } = this.state;
    this.update(() => ({ ...getRewardsControllerDefaultState(), rewardsEnvUrl }));
  }

  async changeRewardsEnvUrl(url: string | null): Promise<void> {
    if (!this.#options.canChangeEnvUrl) throw new Error('This build has one rewards programme');
    // A back end that does not answer must not block the switch.
    await this.logout().catch(() => {});
    await this.resetAll();
    this.#change((state) => {
      state.rewardsEnvUrl = url;
    });
    this.messenger.call('RewardsDataService:setRewardsEnvUrl', url);
    await this.handleAuthenticationTrigger('Environment changed');
  }

  /** The next read of this scope's data asks the back end. Pages of events are checked separately. */
  invalidateSubscriptionCache({ subscriptionId, seasonId, campaignId }: Scope): void {
    this.#dropped.note(subscriptionId);
    const isAll = !seasonId && !campaignId;
    if (isAll) this.#fullFees.delete(subscriptionId);
    const keys = [seasonId, campaignId].flatMap((id) => (id ? [buildKey(subscriptionId, id)] : []));
    const isInScope = (key: string) =>
      isAll ? key === subscriptionId || key.startsWith(`${subscriptionId}:`) : keys.includes(key);
    this.#change((state) => {
      for (const name of isAll ? SUBSCRIPTION_MAPS : SCOPED_MAPS) {
        const map: Record<string, unknown> = state[name];
        for (const key of Object.keys(map)) if (isInScope(key)) delete map[key];
      }
    });
    for (const outcomes of Object.values(this.#outcomes)) {
      for (const key of outcomes.keys()) if (isInScope(key)) outcomes.delete(key);
    }
  }

  // Seasons, points and referrals

  async getSeasonMetadata(kind: 'current' | 'previous' = 'current') {
    if (!this.isRewardsFeatureEnabled()) return null;
    const then = this.#dropped.now;
    return wrapWithCache({
      key: kind,
      ttl: MINUTE_MS,
      readCache: () => {
        const season = this.state.seasons[kind];
        return season && { payload: season, lastFetched: season.lastFetched };
      },
      fetchFresh: async () => {
        const seasons = await this.messenger.call('RewardsDataService:getDiscoverSeasons');
        const season = kind === 'previous' || kind === 'current' ? seasons[kind] : null;
        if (!season?.startDate) {
          this.#change((state) => {
            delete state.seasons[kind];
          });
          throw new NoSeasonError(kind);
        }
        return toSeasonRecord(await this.messenger.call('RewardsDataService:getSeasonMetadata', season.id));
      },
      writeCache: (_, season) => {
        if (this.#dropped.hasChangedSince(then)) return;
        this.#change((state) => {
          state.seasons[kind] = season;
          state.seasons[season.id] = season;
        });
      },
    });
  }

  async getSeasonStatus(subscriptionId: string, seasonId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    const season = this.state.seasons[seasonId];
    if (!season) throw new Error(`Failed to get season status: season not found for seasonId: ${seasonId}`);
    try {
      return await this.#readWhole({
        map: 'seasonStatuses',
        key: buildKey(subscriptionId, seasonId),
        ttl: MINUTE_MS,
        subscriptionId,
        fetch: async () => {
          const ask = () => this.messenger.call('RewardsDataService:getSeasonStatus', seasonId, subscriptionId);
          return toSeasonStatusRecord(season, await this.#retry(ask, subscriptionId), (...values) =>
            this.#log(...values),
          );
        },
      });
    } catch (error) {
      if (error instanceof SeasonNotFoundError) {
        this.#change((state) => {
          state.seasons = {};
        });
      }
      this.#logFailure('RewardsController: Failed to get season status:', error);
      throw error;
    }
  }

  async hasActiveSeason(): Promise<boolean> {
    try {
      const season = await this.getSeasonMetadata('current');
      return season !== null && season.startDate <= correctedNow() && correctedNow() < season.endDate;
    } catch (error) {
      if (error instanceof NoSeasonError) return false;
      throw error;
    }
  }

  /** The first page is cached, and requested again only after new events. */
  async getPointsEvents(request: PointsEventsRequest): Promise<PointsEventsPage> {
    if (!this.isRewardsFeatureEnabled()) return emptyPage();
    const then = this.#dropped.now;
    const page = await this.getPointsEventsIfChanged(request);
    const { seasonId, subscriptionId, cursor } = request;
    if (cursor || this.#dropped.hasChangedSince(then, subscriptionId)) return page;
    const key = toPointsEventsKey(request);
    const stored = toStoredPage(page);
    if (this.state.pointsEvents[key]?.results[0]?.updatedAt !== stored.results[0]?.updatedAt || !page.results.length) {
      this.#change((state) => {
        state.pointsEvents[key] = stored;
      });
    }
    this.triggerBalanceUpdateIfNeeded(page, { seasonId, subscriptionId });
    return page;
  }

  async getPointsEventsIfChanged(request: PointsEventsRequest): Promise<PointsEventsPage> {
    if (!this.isRewardsFeatureEnabled()) return emptyPage();
    // Only the first page is cached.
    if (request.cursor || (await this.hasPointsEventsChanged(request))) {
      const ask = () => this.messenger.call('RewardsDataService:getPointsEvents', request);
      return this.#retry(ask, request.subscriptionId);
    }
    const stored = this.state.pointsEvents[toPointsEventsKey(request)];
    return stored ? fromStoredPage(stored) : emptyPage();
  }

  async hasPointsEventsChanged(request: PointsEventsRequest): Promise<boolean> {
    if (!this.isRewardsFeatureEnabled()) return false;
    const newest = this.state.pointsEvents[toPointsEventsKey(request)]?.results[0]?.updatedAt;
    if (newest === undefined) return true;
    const lastUpdated = await this.getPointsEventsLastUpdated(request);
    return lastUpdated?.getTime() !== newest;
  }

  async getPointsEventsLastUpdated(request: PointsEventsRequest): Promise<Date | null> {
    if (!this.isRewardsFeatureEnabled()) return null;
    this.#log('RewardsController: Getting points events last updated');
    const ask = () => this.messenger.call('RewardsDataService:getPointsEventsLastUpdated', request);
    return this.#retry(ask, request.subscriptionId);
  }

  /** If an event is newer than the cached balance, the balance is outdated. */
  triggerBalanceUpdateIfNeeded(page: PointsEventsPage, scope: { seasonId: string; subscriptionId: string }): void {
    const { seasonId, subscriptionId } = scope;
    const key = buildKey(subscriptionId, seasonId);
    const status = this.state.seasonStatuses[key];
    if (page.results.length === 0 || !status) return;
    const latest = page.results.reduce((time, { updatedAt }) => Math.max(time, Date.parse(updatedAt)), 0);
    if (latest <= (status.balance.updatedAt ?? 0) + BALANCE_LAG_MS) return;
    // The screens read the events again after each announcement. If the balance stays older than they are, this would
    // go on as long as the screen is open.
    const announced = this.#announcedEvents.get(key);
    if (announced?.latest === latest && isYoungerThan(ANNOUNCEMENT_PAUSE_MS, announced.at)) return;
    this.#announcedEvents.set(key, { latest, at: Date.now() });
    this.#log('RewardsController: Points have changed', seasonId);
    this.invalidateSubscriptionCache({ subscriptionId, seasonId });
    this.messenger.publish('RewardsController:balanceUpdated', { seasonId, subscriptionId });
  }

  async estimatePoints(request: PointsEstimateRequest): Promise<PointsEstimate> {
    if (!this.isRewardsFeatureEnabled() || !(await this.hasActiveSeason())) return { pointsEstimate: 0, bonusBips: 0 };
    try {
      const result = await this.messenger.call('RewardsDataService:estimatePoints', request);
      this.addPointsEstimateToHistory(request, result);
      return result;
    } catch (error) {
      this.#logFailure('RewardsController: Failed to estimate points:', error);
      throw error;
    }
  }

  addPointsEstimateToHistory(request: PointsEstimateRequest, result: PointsEstimate): void {
    this.#change((state) => {
      const estimate = { timestamp: Date.now(), request, result };
      state.pointsEstimateHistory = [estimate, ...state.pointsEstimateHistory].slice(0, MOST_ESTIMATES);
    });
  }

  async getReferralDetails(subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    const details = await this.#readWhole({
      map: 'subscriptionReferralDetails',
      key: subscriptionId,
      ttl: MINUTE_MS,
      subscriptionId,
      fetch: async () => {
        const ask = () => this.messenger.call('RewardsDataService:getReferralDetails', subscriptionId);
        const { vipReferrer, isVipReferee = false, ...details } = await this.#retry(ask, subscriptionId);
        const isVip = this.isVipFeatureEnabled();
        return {
          ...details,
          isVipReferee: isVip && isVipReferee,
          referredByVipCode: isVip && vipReferrer ? vipReferrer.referralCode : null,
          lastFetched: Date.now(),
        };
      },
    });
    return this.isVipFeatureEnabled() ? details : { ...details, isVipReferee: false, referredByVipCode: null };
  }

  invalidateReferralDetailsCache(subscriptionId: string): void {
    this.#dropped.note(subscriptionId);
    this.#change((state) => {
      delete state.subscriptionReferralDetails[subscriptionId];
    });
  }

  async validateReferralCode(code: string): Promise<{ valid: boolean; isVipCode: boolean }> {
    if (!this.isRewardsFeatureEnabled() || !code.trim()) return { valid: false, isVipCode: false };
    const { valid, isVipCode = false } = await this.#logged(
      'RewardsController: Failed to validate referral code:',
      () => this.messenger.call('RewardsDataService:validateReferralCode', code.trim()),
    );
    return { valid, isVipCode: isVipCode && this.isVipFeatureEnabled() };
  }

  async validateBonusCode(code: string, subscriptionId: string): Promise<boolean> {
    if (!this.isRewardsFeatureEnabled() || !/^[a-z0-9]{4,16}$/i.test(code)) return false;
    const { valid } = await this.#logged('RewardsController: Failed to validate bonus code:', () =>
      this.#retry(
        () => this.messenger.call('RewardsDataService:validateBonusCode', code, subscriptionId),
        subscriptionId,
      ),
    );
    return valid;
  }

  async applyReferralCode(referralCode: string, subscriptionId: string): Promise<void> {
    const ask = () => this.messenger.call('RewardsDataService:applyReferralCode', { referralCode }, subscriptionId);
    try {
      await this.#act('Failed to apply referral code', ask, subscriptionId);
    } catch (error) {
      // Without known details, an earlier attempt may have been accepted although its answer was lost.
      const isKnown = this.state.subscriptionReferralDetails[subscriptionId] !== undefined;
      if (isRewardsRefusal(error) && isKnown) throw error;
      this.invalidateReferralDetailsCache(subscriptionId);
      const details = await this.getReferralDetails(subscriptionId).catch(() => null);
      if (details?.referredByCode?.toLowerCase() !== referralCode.toLowerCase()) throw error;
    }
    this.invalidateReferralDetailsCache(subscriptionId);
    this.#log('RewardsController: Successfully applied referral code', subscriptionId);
  }

  async applyBonusCode(bonusCode: string, subscriptionId: string): Promise<void> {
    const ask = () => this.messenger.call('RewardsDataService:applyBonusCode', { bonusCode }, subscriptionId);
    try {
      await this.#act('Failed to apply bonus code', ask, subscriptionId);
    } catch (error) {
      // The points may have been added even if the answer was lost.
      if (!isRewardsRefusal(error)) this.invalidateSubscriptionCache({ subscriptionId });
      throw error;
    }
    this.invalidateSubscriptionCache({ subscriptionId });
    this.#log('RewardsController: Successfully applied bonus code', subscriptionId);
  }

  async getActivePointsBoosts(seasonId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return [];
    const { boosts } = await this.#read({
      map: 'activeBoosts',
      key: buildKey(subscriptionId, seasonId),
      ttl: MINUTE_MS,
      subscriptionId,
      fetch: () => {
        const ask = () => this.messenger.call('RewardsDataService:getActivePointsBoosts', seasonId, subscriptionId);
        return this.#retry(ask, subscriptionId);
      },
    });
    return boosts;
  }

  async getUnlockedRewards(seasonId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return [];
    const { rewards } = await this.#read({
      map: 'unlockedRewards',
      key: buildKey(subscriptionId, seasonId),
      ttl: MINUTE_MS,
      subscriptionId,
      fetch: async () => {
        const ask = () => this.messenger.call('RewardsDataService:getUnlockedRewards', seasonId, subscriptionId);
        return { rewards: (await this.#retry(ask, subscriptionId)) ?? [] };
      },
    });
    return rewards;
  }

  async claimReward(rewardId: string, subscriptionId: string, details: ClaimDetails = {}): Promise<void> {
    const ask = () => this.messenger.call('RewardsDataService:claimReward', rewardId, subscriptionId, details);
    // With another recipient it is another claim: the first one has decided where the tokens go.
    const claim = JSON.stringify([rewardId, details]);
    try {
      await this.#act('Failed to claim reward', ask, subscriptionId);
    } catch (error) {
      // The claim may have been counted although its answer was lost. A second claim is refused then.
      if (!isRewardsRefusal(error)) this.#unheardClaims.add(claim);
      this.invalidateSubscriptionCache({ subscriptionId });
      if (!this.#unheardClaims.has(claim) || !(await this.#isClaimed(rewardId, subscriptionId))) {
        // The claim may still reach the programme, so the rewards just read are not kept.
        this.invalidateSubscriptionCache({ subscriptionId });
        throw error;
      }
    }
    this.#unheardClaims.delete(claim);
    this.invalidateSubscriptionCache({ subscriptionId });
    this.messenger.publish('RewardsController:rewardClaimed', { rewardId, subscriptionId });
    this.#log('RewardsController: Successfully claimed reward', { rewardId, subscriptionId });
  }

  async #isClaimed(rewardId: string, subscriptionId: string): Promise<boolean> {
    const seasonIds = new Set(Object.values(this.state.seasons).map(({ id }) => id));
    const lists = await Promise.all(
      [...seasonIds].map((seasonId) => this.getUnlockedRewards(seasonId, subscriptionId).catch(() => [])),
    );
    return lists.flat().some(({ id, claimStatus }) => id === rewardId && claimStatus === RewardClaimStatus.CLAIMED);
  }

  async getSeasonOneTivraRewardTokens(subscriptionId: string): Promise<TivraTokenReward> {
    const ask = () => this.messenger.call('RewardsDataService:getSeasonOneTivraRewardTokens', subscriptionId);
    return this.#act('Failed to get Season 1 Tivra reward tokens', ask, subscriptionId);
  }

  async getGeoRewardsMetadata(): Promise<GeoRewardsMetadata> {
    if (!this.isRewardsFeatureEnabled()) return { geoLocation: UNKNOWN_LOCATION, optinAllowedForGeo: false };
    if (this.#geoMetadata) return this.#geoMetadata;
    try {
      const geoLocation = await this.messenger.call('GeolocationController:getGeolocation');
      const isBlocked = this.#options.blockedRegions.some((region) => geoLocation.startsWith(region));
      const metadata = { geoLocation, optinAllowedForGeo: !isBlocked };
      // Do not cache an unknown location: the next request may succeed.
      if (geoLocation !== UNKNOWN_LOCATION) this.#geoMetadata = metadata;
      return metadata;
    } catch (error) {
      this.#logFailure('RewardsController: Failed to get the location:', error);
      return { geoLocation: UNKNOWN_LOCATION, optinAllowedForGeo: true };
    }
  }

  // VIP, benefits and versions

  async getPerpsDiscountForAccount(caipAccountId: string, baseFeeBips: number): Promise<number | null> {
    const account = this.#findAccount(caipAccountId);
    if (!this.isVipFeatureEnabled()) return 0;
    // The account's status has not been requested yet.
    if (!account) return null;
    if (!account.subscriptionId) return 0;
    const then = this.#dropped.now;
    const discount = await this.#getVipPerpsDiscountBips(account.subscriptionId, baseFeeBips);
    if (discount !== null && !this.#dropped.hasChangedSince(then, account.subscriptionId)) {
      this.#change((state) => {
        const known = state.accounts[account.account];
        if (!known || known.perpsFeeDiscount === discount) return;
        known.perpsFeeDiscount = discount;
        known.lastPerpsDiscountRateFetched = Date.now();
        if (state.activeAccount?.account === known.account) state.activeAccount = known;
      });
    }
    return discount;
  }

  async getVipTierForAccount(caipAccountId: string): Promise<number | null> {
    const subscriptionId = this.#findAccount(caipAccountId)?.subscriptionId;
    if (!this.isVipFeatureEnabled() || !subscriptionId || !this.state.subscriptions[subscriptionId]) return null;
    const fees = await this.#getVipFees(subscriptionId);
    return fees === 0 ? null : fees.vipTier;
  }

  async getVipTransactions({
    subscriptionId,
    type,
    cursor,
    forceFresh = false,
  }: Parameters<RewardsControllerMethods['getVipTransactions']>[0]): Promise<VipTransactionsPage> {
    if (!this.isVipFeatureEnabled()) return emptyPage();
    if (cursor) return this.#askVipTransactions(subscriptionId, type, cursor);
    if (forceFresh) return this.getVipTransactionsIfChanged(subscriptionId, type);
    const fetch = () => this.getVipTransactionsIfChanged(subscriptionId, type);
    return this.#read({ map: 'vipTransactions', key: buildKey(subscriptionId, type), ttl: 0, subscriptionId, fetch });
  }

  async getVipTransactionsIfChanged(subscriptionId: string, type: string): Promise<VipTransactionsPage> {
    if (!this.isVipFeatureEnabled()) return emptyPage();
    if (await this.hasVipTransactionsChanged(subscriptionId, type)) {
      return this.#askVipTransactions(subscriptionId, type, null);
    }
    return withoutTime(this.state.vipTransactions[buildKey(subscriptionId, type)]) ?? emptyPage();
  }

  async hasVipTransactionsChanged(subscriptionId: string, type: string): Promise<boolean> {
    if (!this.isVipFeatureEnabled()) return false;
    const newest = this.state.vipTransactions[buildKey(subscriptionId, type)]?.results[0]?.timestamp;
    if (!newest) return true;
    const ask = () => this.messenger.call('RewardsDataService:getVipTransactionsLastUpdated', subscriptionId, type);
    return isOtherTime(await this.#retry(ask, subscriptionId), newest);
  }

  async getVIPDashboard(subscriptionId: string) {
    if (!this.isVipFeatureEnabled()) return null;
    const dashboard = await this.#logged('RewardsController: Failed to get VIP dashboard:', () =>
      this.#readWhole({
        map: 'vipDashboard',
        key: subscriptionId,
        ttl: FIVE_MINUTES_MS,
        subscriptionId,
        note: 'RewardsController: Fetching fresh VIP dashboard via API call for',
        fetch: async () => {
          const ask = () => this.messenger.call('RewardsDataService:getVIPDashboard', subscriptionId);
          return withTime(await this.#retry(ask, subscriptionId));
        },
      }),
    );
    if (dashboard) this.#noteVip(subscriptionId);
    return dashboard;
  }

  async getVipRefereeDashboard(subscriptionId: string) {
    if (!this.isVipFeatureEnabled()) return null;
    return this.#logged('RewardsController: Failed to get VIP referee dashboard:', () =>
      this.#readWhole({
        map: 'vipRefereeDashboard',
        key: subscriptionId,
        ttl: FIVE_MINUTES_MS,
        subscriptionId,
        note: 'RewardsController: Fetching fresh VIP referee dashboard via API call for',
        fetch: async () => {
          const ask = () => this.messenger.call('RewardsDataService:getVipRefereeDashboard', subscriptionId);
          return withTime(await this.#retry(ask, subscriptionId));
        },
      }),
    );
  }

  async getVipEquityMultiplier(subscriptionId: string, equityUsd: string): Promise<VipEquityMultiplier | null> {
    if (!this.isVipFeatureEnabled()) return null;
    const key = `${subscriptionId}::${equityUsd}`;
    const known = this.#multipliers.get(key);
    if (known && isYoungerThan(FIVE_MINUTES_MS, known.lastFetched)) return known.payload;
    const underWay = this.#multiplierRequests.get(key);
    if (underWay) return underWay;

    const then = this.#dropped.now;
    const ask = () => this.messenger.call('RewardsDataService:getVipEquityMultiplier', subscriptionId, equityUsd);
    const request = this.#logged('RewardsController: Failed to get VIP equity multiplier:', async () => {
      const payload = await this.#retry(ask, subscriptionId);
      if (payload && !this.#dropped.hasChangedSince(then)) {
        this.#multipliers.set(key, { payload, lastFetched: Date.now() });
      }
      return payload;
    }).finally(() => {
      if (this.#multiplierRequests.get(key) === request) this.#multiplierRequests.delete(key);
    });
    this.#multiplierRequests.set(key, request);
    return request;
  }

  getBenefits(subscriptionId: string, limit: number) {
    return this.#logged('RewardsController: Failed to get benefits details:', () =>
      this.#readWhole({
        map: 'subscriptionBenefits',
        key: subscriptionId,
        ttl: MINUTE_MS,
        subscriptionId,
        note: 'RewardsController: Fetching fresh benefits details data via API call for',
        fetch: async () => {
          const ask = () => this.messenger.call('RewardsDataService:getBenefits', subscriptionId, limit);
          return { ...(await this.#retry(ask, subscriptionId)), limit, lastFetched: Date.now() };
        },
      }),
    );
  }

  postBenefitImpression(
    subscriptionId: string,
    benefitId: number,
    benefitType: string,
    walletAddress?: string,
  ): Promise<void> {
    this.#log('RewardsController: Posting benefit impression via API call for', { subscriptionId, benefitId });
    return this.#logged('RewardsController: Failed to post benefit impression:', () =>
      this.#retry(
        () =>
          this.messenger.call(
            'RewardsDataService:postBenefitImpression',
            subscriptionId,
            benefitId,
            benefitType,
            walletAddress,
          ),
        subscriptionId,
      ),
    );
  }

  async getClientVersionRequirements(): Promise<ClientVersionRequirements> {
    const known = this.state.clientVersionRequirements;
    if (known && isYoungerThan(VERSIONS_MS, known.lastFetched)) return withoutTime(known);
    this.#log('RewardsController: Fetching fresh client version requirements via API call');
    const requirements = await this.messenger.call('RewardsDataService:getClientVersionRequirements');
    this.#change((state) => {
      state.clientVersionRequirements = { ...requirements, lastFetched: Date.now() };
    });
    return requirements;
  }

  // Campaigns

  async getCampaigns(subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return [];
    const { campaigns } = await this.#read({
      map: 'campaigns',
      key: CAMPAIGNS_KEY,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh campaigns data via API call',
      fetch: async () => {
        const ask = () => this.messenger.call('RewardsDataService:getCampaigns', subscriptionId);
        return { campaigns: (await this.#retry(ask, subscriptionId)) ?? [] };
      },
    });
    return campaigns;
  }

  async optInToCampaign(campaignId: string, subscriptionId: string): Promise<CampaignParticipantStatus> {
    if (!this.isRewardsFeatureEnabled()) return { optedIn: false, participantCount: 0 };
    const wasIn = this.state.campaignParticipantStatus[buildKey(subscriptionId, campaignId)]?.optedIn === true;
    this.#log('RewardsController: Opting into campaign', campaignId);
    const ask = () => this.messenger.call('RewardsDataService:optInToCampaign', subscriptionId, campaignId);
    const status = await this.#retry(ask, subscriptionId);
    this.invalidateSubscriptionCache({ subscriptionId, campaignId });
    if (!wasIn) {
      const event = { campaignId, subscriptionId };
      this.messenger.publish('RewardsController:campaignOptedIn', event);
      this.messenger.publish('RewardsController:leaderboardPositionInvalidated', event);
      this.messenger.publish('RewardsController:portfolioPositionInvalidated', event);
    }
    return status;
  }

  async getCampaignParticipantStatus(campaignId: string, subscriptionId: string): Promise<CampaignParticipantStatus> {
    if (!this.isRewardsFeatureEnabled()) return { optedIn: false, participantCount: 0 };
    return this.#readOwn('campaignParticipantStatus', campaignId, subscriptionId, {
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh campaign participant status via API call',
      // The service expects the subscription first here.
      fetch: () => this.messenger.call('RewardsDataService:getCampaignParticipantStatus', subscriptionId, campaignId),
    });
  }

  async registerMoneyAccountBinding(moneyAccountAddress: string, subscriptionId: string): Promise<MoneyAccountBinding> {
    if (!this.isRewardsFeatureEnabled()) return 'bound';
    const key = buildKey(subscriptionId, moneyAccountAddress.toLowerCase());
    const known = this.#bindings.get(key);
    if (known) return known;
    this.#log('RewardsController: Registering Money Account binding');
    const ask = () =>
      this.messenger.call('RewardsDataService:registerMoneyAccountBinding', subscriptionId, moneyAccountAddress);
    const result = await this.#retry(ask, subscriptionId);
    this.#bindings.set(key, result);
    return result;
  }

  async getOndoCampaignLeaderboard(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { campaignId, computedAt: '', tiers: {} };
    return this.#read({
      map: 'ondoCampaignLeaderboard',
      key: campaignId,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh campaign leaderboard via API call',
      fetch: () => this.messenger.call('RewardsDataService:getOndoCampaignLeaderboard', campaignId),
    });
  }

  async getOndoCampaignLeaderboardPosition(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    return this.#readOwn('ondoCampaignLeaderboardPositions', campaignId, subscriptionId, {
      keepsMissing: true,
      note: 'RewardsController: Fetching fresh campaign leaderboard position via API call',
      fetch: () =>
        this.messenger.call('RewardsDataService:getOndoCampaignLeaderboardPosition', campaignId, subscriptionId),
    });
  }

  async getOndoCampaignDeposits(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { totalUsdDeposited: '0' };
    return this.#read({
      map: 'ondoCampaignDeposits',
      key: campaignId,
      ttl: MINUTE_MS,
      note: 'RewardsController: Fetching fresh campaign deposits via API call',
      fetch: () => this.messenger.call('RewardsDataService:getOndoCampaignDeposits', campaignId),
    });
  }

  async getOndoCampaignPortfolioPosition(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    return this.#readOwn('ondoCampaignPortfolio', campaignId, subscriptionId, {
      note: 'RewardsController: Fetching fresh campaign portfolio via API call',
      fetch: () =>
        this.messenger.call('RewardsDataService:getOndoCampaignPortfolioPosition', campaignId, subscriptionId),
    });
  }

  async getOndoCampaignActivity({
    campaignId,
    subscriptionId,
    cursor,
    forceFresh = false,
  }: Parameters<RewardsControllerMethods['getOndoCampaignActivity']>[0]): Promise<OndoActivityPage> {
    if (!this.isRewardsFeatureEnabled()) return emptyPage();
    if (cursor) return this.#askActivity(campaignId, subscriptionId, cursor);
    if (forceFresh) return this.getActivityIfChanged(campaignId, subscriptionId);
    return this.#read({
      map: 'ondoCampaignActivity',
      key: buildKey(subscriptionId, campaignId),
      ttl: 0,
      subscriptionId,
      note: 'RewardsController: Fetching fresh campaign activity via API call',
      fetch: () => this.getActivityIfChanged(campaignId, subscriptionId),
    });
  }

  async getActivityIfChanged(campaignId: string, subscriptionId: string): Promise<OndoActivityPage> {
    if (this.isRewardsFeatureEnabled() && (await this.hasActivityChanged(campaignId, subscriptionId))) {
      return this.#askActivity(campaignId, subscriptionId, null);
    }
    return withoutTime(this.state.ondoCampaignActivity[buildKey(subscriptionId, campaignId)]) ?? emptyPage();
  }

  async getActivityLastUpdated(campaignId: string, subscriptionId: string): Promise<Date | null> {
    if (!this.isRewardsFeatureEnabled()) return null;
    this.#log('RewardsController: Getting campaign activity last updated', { campaignId, subscriptionId });
    const ask = () =>
      this.messenger.call('RewardsDataService:getOndoCampaignActivityLastUpdated', campaignId, subscriptionId);
    return this.#retry(ask, subscriptionId);
  }

  async hasActivityChanged(campaignId: string, subscriptionId: string): Promise<boolean> {
    if (!this.isRewardsFeatureEnabled()) return false;
    const newest = this.state.ondoCampaignActivity[buildKey(subscriptionId, campaignId)]?.results[0]?.timestamp;
    return !newest || isOtherTime(await this.getActivityLastUpdated(campaignId, subscriptionId), newest);
  }

  getOndoCampaignParticipantOutcome(campaignId: string, subscriptionId: string): Promise<CampaignOutcome | null> {
    return this.#readOutcome({
      outcomes: this.#outcomes.ondo,
      campaignId,
      subscriptionId,
      name: 'Ondo campaign',
      fetch: () =>
        this.messenger.call('RewardsDataService:getOndoCampaignParticipantOutcome', campaignId, subscriptionId),
    });
  }

  async getPerpsTradingCampaignLeaderboard(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) {
      return { campaignId, computedAt: '', entries: [], totalParticipants: 0, minVolumeForEligibility: 0 };
    }
    return this.#read({
      map: 'perpsTradingCampaignLeaderboard',
      key: campaignId,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh perps trading campaign leaderboard via API call',
      fetch: () => this.messenger.call('RewardsDataService:getPerpsTradingCampaignLeaderboard', campaignId),
    });
  }

  async getPerpsTradingCampaignLeaderboardPosition(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    const action = 'RewardsDataService:getPerpsTradingCampaignLeaderboardPosition';
    return this.#readOwn('perpsTradingCampaignLeaderboardPositions', campaignId, subscriptionId, {
      keepsMissing: true,
      note: 'RewardsController: Fetching fresh perps trading campaign leaderboard position via API call',
      fetch: () => this.messenger.call(action, campaignId, subscriptionId),
    });
  }

  async getPerpsTradingCampaignVolume(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { totalUsdVolume: '0' };
    return this.#read({
      map: 'perpsTradingCampaignVolume',
      key: campaignId,
      ttl: MINUTE_MS,
      note: 'RewardsController: Fetching fresh perps trading campaign volume via API call',
      fetch: () => this.messenger.call('RewardsDataService:getPerpsTradingCampaignVolume', campaignId),
    });
  }

  getPerpsTradingCampaignParticipantOutcome(
    campaignId: string,
    subscriptionId: string,
  ): Promise<CampaignOutcome | null> {
    const action = 'RewardsDataService:getPerpsTradingCampaignParticipantOutcome';
    return this.#readOutcome({
      outcomes: this.#outcomes.perps,
      campaignId,
      subscriptionId,
      name: 'Perps Trading campaign',
      failure: 'RewardsController: Failed to fetch Perps Trading participant outcome',
      fetch: () => this.messenger.call(action, campaignId, subscriptionId),
    });
  }

  async getPredictThePitchLeaderboard(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { campaignId, computedAt: '', entries: [], totalParticipants: 0 };
    return this.#read({
      map: 'predictThePitchLeaderboard',
      key: campaignId,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh Predict The Pitch leaderboard via API call',
      fetch: () => this.messenger.call('RewardsDataService:getPredictThePitchLeaderboard', campaignId),
    });
  }

  async getPredictThePitchLeaderboardPosition(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    return this.#readOwn('predictThePitchLeaderboardPositions', campaignId, subscriptionId, {
      keepsMissing: true,
      note: 'RewardsController: Fetching fresh Predict The Pitch leaderboard position via API call',
      fetch: () =>
        this.messenger.call('RewardsDataService:getPredictThePitchLeaderboardPosition', campaignId, subscriptionId),
    });
  }

  async getPredictThePitchPositions(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return null;
    return this.#readOwn('predictThePitchPositions', campaignId, subscriptionId, {
      note: 'RewardsController: Fetching fresh Predict The Pitch positions via API call',
      fetch: () => this.messenger.call('RewardsDataService:getPredictThePitchPositions', campaignId, subscriptionId),
    });
  }

  getPredictThePitchParticipantOutcome(campaignId: string, subscriptionId: string): Promise<CampaignOutcome | null> {
    const action = 'RewardsDataService:getPredictThePitchParticipantOutcome';
    return this.#readOutcome({
      outcomes: this.#outcomes.pitch,
      campaignId,
      subscriptionId,
      name: 'Predict The Pitch',
      failure: 'RewardsController: Failed to fetch Predict The Pitch participant outcome',
      fetch: () => this.messenger.call(action, campaignId, subscriptionId),
    });
  }

  async getPredictThePitchPrizePool(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { ...EMPTY_POOL, breakdown: [], computedAt: null };
    return this.#read({
      map: 'predictThePitchPrizePool',
      key: campaignId,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh Predict The Pitch prize pool via API call',
      fetch: () => this.messenger.call('RewardsDataService:getPredictThePitchPrizePool', campaignId),
    });
  }

  async getMoneyAccountSweepstakesStatsMe(campaignId: string, subscriptionId: string) {
    if (!this.isRewardsFeatureEnabled()) return { ...EMPTY_STATS };
    return this.#readOwn('moneyAccountSweepstakesStats', campaignId, subscriptionId, {
      ttl: MINUTE_MS,
      note: 'RewardsController: Fetching fresh Money Account Sweepstakes stats via API call',
      fetch: () =>
        this.messenger.call('RewardsDataService:getMoneyAccountSweepstakesStatsMe', campaignId, subscriptionId),
    });
  }

  async getMoneyAccountSweepstakesPrizePool(campaignId: string) {
    if (!this.isRewardsFeatureEnabled()) return { ...EMPTY_POOL, numberOfWinners: 0, minPrizeUsd: 0, maxPrizeUsd: 0 };
    return this.#read({
      map: 'moneyAccountSweepstakesPrizePool',
      key: campaignId,
      ttl: FIVE_MINUTES_MS,
      note: 'RewardsController: Fetching fresh Money Account Sweepstakes prize pool via API call',
      fetch: () => this.messenger.call('RewardsDataService:getMoneyAccountSweepstakesPrizePool', campaignId),
    });
  }

  async getMoneyAccountSweepstakesDrawProof(campaignId: string): Promise<DrawProof | null> {
    if (!this.isRewardsFeatureEnabled()) return null;
    const known = this.state.moneyAccountSweepstakesDrawProof[campaignId];
    if (known && isYoungerThan(PROOF_MS, known.lastFetched)) return withoutTime(known);
    const missedAt = this.#missedProofs.get(campaignId);
    if (missedAt !== undefined && isYoungerThan(FIVE_MINUTES_MS, missedAt)) return null;

    const then = this.#dropped.now;
    this.#log('RewardsController: Fetching fresh Money Account Sweepstakes draw proof via API call');
    const proof = await this.messenger.call('RewardsDataService:getMoneyAccountSweepstakesDrawProof', campaignId);
    if (this.#dropped.hasChangedSince(then)) return proof;
    if (proof) {
      this.#missedProofs.delete(campaignId);
      this.#change((state) => {
        state.moneyAccountSweepstakesDrawProof[campaignId] = { ...proof, lastFetched: Date.now() };
      });
    } else {
      this.#missedProofs.set(campaignId, Date.now());
    }
    return proof;
  }

  getMoneyAccountSweepstakesParticipantOutcome(
    campaignId: string,
    subscriptionId: string,
  ): Promise<CampaignOutcome | null> {
    const action = 'RewardsDataService:getMoneyAccountSweepstakesParticipantOutcome';
    return this.#readOutcome({
      outcomes: this.#outcomes.sweepstakes,
      campaignId,
      subscriptionId,
      name: 'Money Account Sweepstakes',
      failure: 'RewardsController: Failed to fetch Money Account Sweepstakes participant outcome',
      // Most participants win nothing, so cache that too.
      keepsMissing: true,
      fetch: () => this.messenger.call(action, campaignId, subscriptionId),
    });
  }

  // The first prediction that the programme pays

  async getFirstPredictOnUs(): Promise<FirstPredictOnUs | null> {
    if (!this.isFirstPredictOnUsFeatureEnabled()) return null;
    const known = this.state.firstPredictOnUs;
    if (known && isYoungerThan(MINUTE_MS, known.lastFetched)) return known.data;
    const then = this.#dropped.now;
    this.#log('RewardsController: Fetching fresh first predict on us data via API call');
    const data = await this.messenger.call('RewardsDataService:getFirstPredictOnUs');
    if (!this.#dropped.hasChangedSince(then)) {
      this.#change((state) => {
        state.firstPredictOnUs = { data, lastFetched: Date.now() };
      });
    }
    return data;
  }

  async payFirstPredictionStake({
    attemptId,
    owner,
    predictAccountAddress,
    subscriptionId,
  }: Parameters<RewardsControllerMethods['payFirstPredictionStake']>[0]): Promise<PaidStake> {
    if (!this.isFirstPredictOnUsFeatureEnabled()) throw new Error('Rewards are not enabled');
    const pay = () =>
      this.#membership.prove(owner, (proof) =>
        this.messenger.call(
          'RewardsDataService:payFirstPredictionStake',
          { ...proof, attemptId, predictAccountAddress },
          subscriptionId,
        ),
      );
    return this.#act('Failed to pay the first prediction', pay, subscriptionId);
  }

  #askVipTransactions(subscriptionId: string, type: string, cursor: string | null): Promise<VipTransactionsPage> {
    const ask = () => this.messenger.call('RewardsDataService:getVipTransactions', subscriptionId, type, cursor);
    return this.#retry(ask, subscriptionId);
  }

  #askActivity(campaignId: string, subscriptionId: string, cursor: string | null): Promise<OndoActivityPage> {
    const ask = () =>
      this.messenger.call('RewardsDataService:getOndoCampaignActivity', campaignId, subscriptionId, cursor);
    return this.#retry(ask, subscriptionId);
  }

  /** An account on one EVM chain is the same on all of them. */
  #findAccount(caipAccountId: string) {
    const known = this.state.accounts[caipAccountId as keyof RewardsControllerState['accounts']];
    if (known || !caipAccountId.startsWith('eip155:')) return known;
    const toAddress = (id: string) => id.slice(id.lastIndexOf(':') + 1).toLowerCase();
    const address = toAddress(caipAccountId);
    return Object.values(this.state.accounts).find(
      ({ account }) => account.startsWith('eip155:') && toAddress(account) === address,
    );
  }

  /** 0 means no discount, null that it is unknown. */
  async #getVipPerpsDiscountBips(subscriptionId: string, baseFeeBips: number): Promise<number | null> {
    if (!Number.isFinite(baseFeeBips) || baseFeeBips <= 0 || !this.state.subscriptions[subscriptionId]) return null;
    const known = this.state.vipPerpsFees[subscriptionId];
    let written = known && isYoungerThan(FIVE_MINUTES_MS, known.lastFetched) ? known.hyperliquidBuilderFeeBips : null;
    if (written === null) {
      if (isYoungerThan(FIVE_MINUTES_MS, this.#fullFees.get(subscriptionId) ?? 0)) return 0;
      const then = this.#dropped.now;
      try {
        const fees = await this.#getVipFees(subscriptionId);
        const builderFeeBips = fees === 0 ? null : fees.fees?.hyperliquid?.builderFeeBips;
        if (builderFeeBips === null || builderFeeBips === undefined) {
          if (!this.#dropped.hasChangedSince(then, subscriptionId)) this.#fullFees.set(subscriptionId, Date.now());
          return 0;
        }
        written = builderFeeBips;
      } catch (error) {
        this.#logFailure('RewardsController: VIP fees fetch failed; returning no discount:', error);
        return null;
      }
      const entry = { hyperliquidBuilderFeeBips: written, lastFetched: Date.now() };
      if (!this.#dropped.hasChangedSince(then, subscriptionId)) {
        this.#change((state) => {
          state.vipPerpsFees[subscriptionId] = entry;
        });
      }
    }
    const feeBips = typeof written === 'string' && !written.trim() ? Number.NaN : Number(written);
    if (!Number.isFinite(feeBips) || feeBips < 0) {
      this.#log('RewardsController: VIP fees returned an invalid builderFeeBips:', written);
      return null;
    }
    const discount = Math.round(10_000 * (1 - feeBips / baseFeeBips));
    if (discount >= 0 && discount <= 10_000) return discount;
    const figures = { feeBips, baseFeeBips, discount };
    this.#log('RewardsController: VIP builder fee out of valid range; returning no discount', figures);
    return 0;
  }

  #getVipFees(subscriptionId: string): Promise<VipFees | 0> {
    const underWay = this.#vipFeeRequests.get(subscriptionId);
    if (underWay) return underWay;
    const ask = () => this.messenger.call('RewardsDataService:getVipFees', subscriptionId);
    const request = this.#retry(ask, subscriptionId)
      .then((answer) => {
        if (!answer.fees || answer.vipTier <= 0) return 0;
        this.#noteVip(subscriptionId);
        return answer;
      })
      .finally(() => this.#vipFeeRequests.delete(subscriptionId));
    this.#vipFeeRequests.set(subscriptionId, request);
    return request;
  }

  #noteVip(subscriptionId: string): void {
    this.#fullFees.delete(subscriptionId);
    this.#change((state) => {
      const subscription = state.subscriptions[subscriptionId];
      if (!subscription || subscription.features?.vip?.enabled) return;
      subscription.features = { ...subscription.features, vip: { enabled: true } };
    });
  }

  /** The user's own data in a campaign. Without a `ttl` the back end is always asked. */
  #readOwn<Answer extends object | null>(
    map: CacheName,
    campaignId: string,
    subscriptionId: string,
    { fetch, ttl = 0, ...read }: Pick<CachedRead<Answer>, 'fetch' | 'note' | 'keepsMissing'> & { ttl?: number },
  ): Promise<Answer> {
    return this.#read({
      ...read,
      map,
      key: buildKey(subscriptionId, campaignId),
      ttl,
      subscriptionId,
      fetch: () => this.#retry(fetch, subscriptionId),
    });
  }

  async #readOutcome({
    outcomes,
    campaignId,
    subscriptionId,
    name,
    failure,
    keepsMissing = false,
    fetch,
  }: {
    outcomes: Outcomes;
    campaignId: string;
    subscriptionId: string;
    name: string;
    /** The error to report. If absent, the failure is only logged. */
    failure?: string;
    keepsMissing?: boolean;
    fetch(): Promise<CampaignOutcome | null>;
  }): Promise<CampaignOutcome | null> {
    if (!this.isRewardsFeatureEnabled()) return null;
    const then = this.#dropped.now;
    try {
      return await wrapWithCache({
        key: buildKey(subscriptionId, campaignId),
        ttl: OUTCOME_MS,
        readCache: (key) => outcomes.get(key),
        fetchFresh: () => {
          this.#log(`RewardsController: Fetching ${name} participant outcome`);
          return this.#retry(fetch, subscriptionId);
        },
        writeCache: (key, payload) => {
          if (this.#dropped.hasChangedSince(then, subscriptionId) || (!payload && !keepsMissing)) return;
          outcomes.set(key, { payload, lastFetched: Date.now() });
        },
      });
    } catch (error) {
      if (failure) this.#options.platform.reportError(error, failure);
      else this.#logFailure('RewardsController: Failed to get Ondo campaign participant outcome:', error);
      return null;
    }
  }

  /** Reads an answer without its cache time. */
  async #read<Answer extends object | null>({ fetch, ...read }: CachedRead<Answer>): Promise<Answer> {
    return withoutTime(await this.#readWhole({ ...read, fetch: async () => withTime(await fetch()) })) as Answer;
  }

  /** Reads an answer with its cache time. If a later request was stored first, returns that one's answer. */
  async #readWhole<Entry extends CacheEntry | null>({
    map,
    key,
    ttl,
    subscriptionId,
    note,
    keepsMissing = false,
    fetch,
  }: CachedRead<Entry>): Promise<Entry> {
    const then = this.#dropped.now;
    const reading = ++this.#readingCount;
    const place = `${map} ${key}`;
    const isOvertaken = () => reading < (this.#keptReadings.get(place) ?? 0);
    const readCache = () => {
      const entry = (this.state[map] as Record<string, CacheEntry>)[key];
      return entry && { payload: (entry.notFound ? null : entry) as Entry, lastFetched: entry.lastFetched };
    };
    const answer = await wrapWithCache<Entry>({
      key,
      ttl,
      readCache,
      fetchFresh: () => {
        if (note) this.#log(note, ...(note.endsWith(' for') ? [subscriptionId] : []));
        return fetch();
      },
      writeCache: (_, entry) => {
        if (isOvertaken() || this.#dropped.hasChangedSince(then, subscriptionId)) return;
        this.#keptReadings.set(place, reading);
        this.#change((state) => {
          const entries = state[map] as Record<string, CacheEntry>;
          if (entry) entries[key] = entry;
          else if (keepsMissing) entries[key] = { notFound: true, lastFetched: Date.now() };
          else delete entries[key];
        });
      },
      log: (message, error) => this.#logFailure(`RewardsController: ${message}`, error),
    });
    const newer = isOvertaken() ? readCache() : undefined;
    return newer ? newer.payload : answer;
  }

  /** Runs an operation whose failure the user sees. */
  #act<Result>(failure: string, operation: () => Promise<Result>, subscriptionId: string): Promise<Result> {
    return this.#logged(`RewardsController: ${failure}:`, async () => {
      if (!this.isRewardsFeatureEnabled()) throw new Error('Rewards are not enabled');
      return this.#retry(operation, subscriptionId);
    });
  }

  #retry<Result>(operation: () => Promise<Result>, subscriptionId: string): Promise<Result> {
    return this.#membership.withAuthRetry(operation, subscriptionId);
  }

  async #logged<Result>(failure: string, operation: () => Promise<Result>): Promise<Result> {
    try {
      return await operation();
    } catch (error) {
      this.#logFailure(failure, error);
      throw error;
    }
  }

  #change(change: (state: RewardsControllerState) => void): void {
    this.update((state) => {
      change(state as RewardsControllerState);
      return undefined;
    });
  }

  #logFailure(text: string, error: unknown): void {
    this.#log(text, error instanceof Error ? error.message : `${error}`);
  }

  #log(...values: unknown[]): void {
    this.#options.platform.log(...values);
  }
}

/** Maps whose keys begin with a subscription, followed by a season or campaign. */
const SCOPED_MAPS = [
  'seasonStatuses',
  'activeBoosts',
  'unlockedRewards',
  'campaignParticipantStatus',
  'ondoCampaignLeaderboardPositions',
  'ondoCampaignPortfolio',
  'ondoCampaignActivity',
  'perpsTradingCampaignLeaderboardPositions',
  'predictThePitchLeaderboardPositions',
  'predictThePitchPositions',
  'moneyAccountSweepstakesStats',
] as const satisfies readonly (keyof RewardsControllerState)[];
const SUBSCRIPTION_MAPS = [
  ...SCOPED_MAPS,
  'subscriptionBenefits',
  'vipDashboard',
  'vipRefereeDashboard',
  'vipPerpsFees',
  'vipTransactions',
  'subscriptionReferralDetails',
  'pointsEvents',
  'offDeviceSubscriptionAccounts',
] as const satisfies readonly (keyof RewardsControllerState)[];

const EMPTY_POOL = { totalVolumeUsd: 0, unlockedPoolUsd: 0, thresholdsUsd: [], poolScheduleUsd: [] };
const EMPTY_STATS = {
  entryCount: 0,
  currentBalanceUsd: 0,
  yieldEarnedUsd: 0,
  qualifyingDepositsUsd: 0,
  qualifyingThresholdUsd: 0,
  todayStatus: 'not_yet_qualified',
  daysRemaining: 0,
};

const emptyPage = () => ({ has_more: false, cursor: null, results: [] });

const toPointsEventsKey = ({ seasonId, subscriptionId, type }: PointsEventsRequest) =>
  `${buildKey(subscriptionId, seasonId)}${type ? `:${type}` : ''}`;
const toStoredPage = (page: PointsEventsPage): StoredPointsEventsPage => ({
  ...page,
  results: page.results.map((event) => ({ ...event, updatedAt: Date.parse(event.updatedAt) })),
});
const fromStoredPage = (page: StoredPointsEventsPage): PointsEventsPage => ({
  ...page,
  results: page.results.map((event) => ({ ...event, updatedAt: new Date(event.updatedAt).toISOString() })),
});

const isOtherTime = (time: Date | null, text: string) => time?.getTime() !== Date.parse(text);

function withTime<Answer extends object | null>(answer: Answer): Answer & CacheEntry {
  return (answer && { ...answer, lastFetched: Date.now() }) as Answer & CacheEntry;
}

function withoutTime<Entry extends CacheEntry | null | undefined>(
  entry: Entry,
): Omit<NonNullable<Entry>, 'lastFetched'> | Extract<Entry, null | undefined> {
  if (!entry) return entry as Extract<Entry, null | undefined>;
  const { lastFetched: _, ...answer } = entry;
  return answer;
}
