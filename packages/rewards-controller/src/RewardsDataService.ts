/*
 * Turns each rewards operation into one HTTP call and hands back a value parsed by a valibot
 * schema, or throws an error that tells the caller what went wrong. Public methods build a path
 * and pass it to `#ask`, `#find`, `#tell` or `#signIn`, which differ in how they treat a failed or
 * missing answer. Those go through `#request` to `makeRequest`, where the base URL, headers,
 * access token and timeout are applied. The base URL is the one piece of state that changes, and
 * later requests pick up a new value. The constructor registers the listed operations with the
 * messenger, so they can be called through it as well as directly.
 */
import {
  type ActionsOf,
  correctedNow,
  type FetchFunction,
  fetchAndRead,
  type Messenger,
  RequestTimeoutError,
} from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { type GenericSchema, type InferOutput, safeParse } from 'valibot';
import {
  AccountAlreadyRegisteredError,
  AuthorizationFailedError,
  InvalidTimestampError,
  RewardsRefusalError,
  SeasonNotFoundError,
} from './errors';
import type {
  AccountProof,
  ClaimDetails,
  OptInExtra,
  PointsEstimateRequest,
  PointsEventsRequest,
  RewardsSession,
} from './records';
import {
  BenefitsSchema,
  BonusCodeCheckSchema,
  CampaignOutcomeSchema,
  CampaignParticipantStatusSchema,
  CampaignsSchema,
  ClientVersionRequirementsSchema,
  DiscoverSeasonsSchema,
  DrawProofSchema,
  FirstPredictOnUsSchema,
  LastUpdatedSchema,
  MessageSchema,
  OndoActivityPageSchema,
  OndoDepositsSchema,
  OndoLeaderboardPositionSchema,
  OndoLeaderboardSchema,
  OndoPortfolioSchema,
  OptInStatusSchema,
  PaidStakeSchema,
  PerpsLeaderboardPositionSchema,
  PerpsLeaderboardSchema,
  PerpsVolumeSchema,
  PitchLeaderboardPositionSchema,
  PitchLeaderboardSchema,
  PitchPositionsSchema,
  PitchPrizePoolSchema,
  PointsBoostsSchema,
  PointsEstimateSchema,
  PointsEventsPageSchema,
  ReferralCodeCheckSchema,
  ReferralDetailsSchema,
  SeasonMetadataSchema,
  SeasonStateSchema,
  SessionSchema,
  SubscriptionAccountsSchema,
  SuccessSchema,
  SweepstakesPrizePoolSchema,
  SweepstakesStatsSchema,
  TivraTokensSchema,
  UnlockedRewardsSchema,
  VipDashboardSchema,
  VipEquityMultiplierSchema,
  VipFeesSchema,
  VipRefereeDashboardSchema,
  VipTransactionsPageSchema,
} from './schemas';
import type { SubscriptionTokens } from './subscriptionTokens';

export const REWARDS_DATA_SERVICE_NAME = 'RewardsDataService';

/**
 * First part of the `rewards-client-id` header: with an `appVersion` of 7.1.0 the header reads
 * `mobile-7.1.0`.
 */
const CLIENT_ID = 'mobile';
const DEFAULT_TIMEOUT_MS = 10_000;
const MOST_ADDRESSES = 500;

/**
 * Serves both as the runtime list registered in the constructor and, through `as const`, as the
 * union of names from which the action types are built. A new public method has to be added here
 * before it is registered with the messenger. `makeRequest` is not listed, so it is reachable only
 * on the instance.
 */
export const REWARDS_DATA_SERVICE_OPERATIONS = [
  'applyBonusCode',
  'applyReferralCode',
  'claimReward',
  'estimatePoints',
  'getActivePointsBoosts',
  'getBenefits',
  'getCampaignParticipantStatus',
  'getCampaigns',
  'getClientVersionRequirements',
  'getDiscoverSeasons',
  'getFirstPredictOnUs',
  'getMoneyAccountSweepstakesDrawProof',
  'getMoneyAccountSweepstakesParticipantOutcome',
  'getMoneyAccountSweepstakesPrizePool',
  'getMoneyAccountSweepstakesStatsMe',
  'getOndoCampaignActivity',
  'getOndoCampaignActivityLastUpdated',
  'getOndoCampaignDeposits',
  'getOndoCampaignLeaderboard',
  'getOndoCampaignLeaderboardPosition',
  'getOndoCampaignParticipantOutcome',
  'getOndoCampaignPortfolioPosition',
  'getOptInStatus',
  'getPerpsTradingCampaignLeaderboard',
  'getPerpsTradingCampaignLeaderboardPosition',
  'getPerpsTradingCampaignParticipantOutcome',
  'getPerpsTradingCampaignVolume',
  'getPointsEvents',
  'getPointsEventsLastUpdated',
  'getPredictThePitchLeaderboard',
  'getPredictThePitchLeaderboardPosition',
  'getPredictThePitchParticipantOutcome',
  'getPredictThePitchPositions',
  'getPredictThePitchPrizePool',
  'getReferralDetails',
  'getRewardsEnvUrl',
  'getSeasonMetadata',
  'getSeasonOneTivraRewardTokens',
  'getSeasonStatus',
  'getSubscriptionAccounts',
  'getUnlockedRewards',
  'getVIPDashboard',
  'getVipEquityMultiplier',
  'getVipFees',
  'getVipRefereeDashboard',
  'getVipTransactions',
  'getVipTransactionsLastUpdated',
  'login',
  'logout',
  'mobileJoin',
  'mobileOptin',
  'optInToCampaign',
  'optOut',
  'payFirstPredictionStake',
  'postBenefitImpression',
  'registerMoneyAccountBinding',
  'setRewardsEnvUrl',
  'validateBonusCode',
  'validateReferralCode',
] as const;

export type RewardsDataServiceActions = ActionsOf<
  typeof REWARDS_DATA_SERVICE_NAME,
  RewardsDataService,
  (typeof REWARDS_DATA_SERVICE_OPERATIONS)[number]
>;
export type RewardsDataServiceMessenger = Messenger<typeof REWARDS_DATA_SERVICE_NAME, RewardsDataServiceActions, never>;

export type RewardsDataServiceOptions = {
  messenger: RewardsDataServiceMessenger;
  /** The programme's production API. */
  baseUrl: string;
  /**
   * When absent or empty, the `rewards-client-id` header is left out altogether.
   */
  appVersion?: string;
  /** The language of the requested texts. */
  locale?: string;
  fetch: FetchFunction;
  tokens: SubscriptionTokens;
};

/**
 * Null and undefined are accepted so that callers can pass an optional cursor straight through;
 * `writeQuery` drops them.
 */
type Query = Record<string, string | number | null | undefined>;
/**
 * The default for `method` depends on the route taken: `#request` falls back to GET, `#tell` to
 * POST. Methods that post through `#ask` must therefore name it.
 */
type Request = {
  method?: 'GET' | 'POST';
  query?: Query;
  body?: object;
  /** The subscription whose access token is sent. */
  subscriptionId?: string;
};
/**
 * `isSuccess` is `response.ok`, so it holds for statuses 200 to 299. `body` stays `unknown` until
 * `read` or `readMessage` has checked it against a schema.
 */
type ApiAnswer = { status: number; isSuccess: boolean; body: unknown };

/** Sends requests to the rewards back end and checks the answers. It neither caches nor retries. */
export class RewardsDataService {
  readonly name = REWARDS_DATA_SERVICE_NAME;
  /** The tokens are sent with requests here, and stored by the controller. */
  readonly tokens: SubscriptionTokens;
  readonly #options: RewardsDataServiceOptions;
  /**
   * Kept apart from the options so that it can be switched at run time while `#options.baseUrl`
   * still holds the address to return to.
   */
  #baseUrl: string;

  constructor(options: RewardsDataServiceOptions) {
    this.#options = options;
    this.tokens = options.tokens;
    this.#baseUrl = options.baseUrl;
    // Comes after the assignments, so a registered operation finds the base URL and the tokens in
    // place.
    options.messenger.registerMethodActionHandlers(this, REWARDS_DATA_SERVICE_OPERATIONS);
  }

  getRewardsEnvUrl(): string {
    return this.#baseUrl;
  }

  /** Null restores the production API. */
  setRewardsEnvUrl(url: string | null): void {
    // `||` rather than `??` makes an empty string restore the default as well. A request that has
    // already built its URL keeps the old one, since `makeRequest` reads this field before its
    // first await.
    this.#baseUrl = url || this.#options.baseUrl;
  }

  /**
   * No subscription exists for this call, so no access token is sent, and a 403 arrives here as
   * `Login failed: 403` instead of becoming an `AuthorizationFailedError`.
   */
  login(body: AccountProof): Promise<RewardsSession> {
    return this.#signIn('/auth/mobile-login', body, ({ status }) => `Login failed: ${status}`);
  }

  mobileOptin(body: AccountProof & OptInExtra): Promise<RewardsSession> {
    return this.#signIn('/auth/mobile-optin', body, ({ status }) => `Optin failed: ${status}`);
  }

  /**
   * Unlike the other two sign-ins this one acts for an existing subscription and sends its token.
   * A 403 is therefore thrown by `makeRequest` before `describe` runs. For a 400 whose message is
   * `Bad proof` the error reads `Mobile join failed: 400 Bad proof`; without a readable message
   * the text ends after the status.
   */
  mobileJoin(body: AccountProof, subscriptionId: string): Promise<RewardsSession> {
    const describe = ({ status, body }: ApiAnswer) =>
      `Mobile join failed: ${status} ${readMessage(body)?.message ?? ''}`;
    return this.#signIn('/wr/subscriptions/mobile-join', body, describe, subscriptionId);
  }

  /**
   * The list is checked before anything is sent, and because the method is async a bad list gives
   * a rejected promise, not a synchronous throw. Although this only reads, it posts, which carries
   * the addresses in the body instead of the URL.
   */
  async getOptInStatus({ addresses }: { addresses: string[] }): Promise<{ ois: boolean[] }> {
    if (!addresses?.length) throw new Error('Addresses are required');
    if (addresses.length > MOST_ADDRESSES) throw new Error('Addresses must be less than 500');
    return this.#ask('Get opt-in status', OptInStatusSchema, '/public/rewards/ois', {
      method: 'POST',
      body: { addresses },
    });
  }

  /**
   * Only the status of the answer counts. The stored token is not touched here, so the caller has
   * to drop it.
   */
  async logout(subscriptionId: string): Promise<void> {
    await this.#tell('Logout', '/auth/logout', { body: {}, subscriptionId });
  }

  optOut(subscriptionId: string) {
    return this.#ask('Opt out', SuccessSchema, '/wr/subscriptions/opt-out', {
      method: 'POST',
      body: {},
      subscriptionId,
    });
  }

  getSubscriptionAccounts(subscriptionId: string) {
    return this.#ask(
      'Get subscription accounts',
      SubscriptionAccountsSchema,
      '/subscriptions/accounts',
      { subscriptionId },
      ({ status }) => {
        // A 403 has already been converted in `makeRequest`; this gives a 401 the same error
        // class. Other statuses return from the callback and get the generic refusal from
        // `checkSuccess`.
        if (status === 401) {
          throw new AuthorizationFailedError('Rewards authorization failed. Please login and try again.');
        }
      },
    );
  }

  /** A season that has just ended counts as the previous one. */
  async getDiscoverSeasons() {
    const seasons = await this.#ask('Get discover seasons', DiscoverSeasonsSchema, '/public/seasons/status');
    const { current } = seasons;
    // The end moment itself counts as ended: with an end at 12:00:00.000 and the same corrected
    // time, the season moves to `previous`. It then replaces whatever `previous` the back end
    // sent, and `current` becomes null.
    const hasEnded = current !== null && current.endDate.getTime() <= correctedNow();
    return hasEnded ? { ...seasons, previous: current, current: null } : seasons;
  }

  getSeasonMetadata(seasonId: string) {
    return this.#ask('Get season metadata', SeasonMetadataSchema, `/public/seasons/${encode(seasonId)}/meta`);
  }

  getSeasonStatus(seasonId: string, subscriptionId: string) {
    return this.#ask(
      'Get season state',
      SeasonStateSchema,
      `/seasons/${encode(seasonId)}/state`,
      { subscriptionId },
      ({ body }) => {
        // Recognised by the message text, whatever the failing status. A failure with other
        // wording falls through to the generic refusal.
        if (readMessage(body)?.message?.includes('Season not found')) throw new SeasonNotFoundError();
      },
    );
  }

  /**
   * A null or missing `cursor` or `type` leaves that parameter out of the URL, so the same method
   * serves filtered and unfiltered requests.
   */
  getPointsEvents({ seasonId, subscriptionId, cursor, type }: PointsEventsRequest) {
    return this.#ask('Get points events', PointsEventsPageSchema, `/seasons/${encode(seasonId)}/points-events`, {
      query: { cursor, type },
      subscriptionId,
    });
  }

  /**
   * Unwraps the single date from its envelope, so callers get null when the back end reports no
   * date.
   */
  async getPointsEventsLastUpdated({ seasonId, subscriptionId }: PointsEventsRequest): Promise<Date | null> {
    const path = `/seasons/${encode(seasonId)}/points-events/last-updated`;
    return (await this.#ask('Get points events last update', LastUpdatedSchema, path, { subscriptionId })).lastUpdated;
  }

  estimatePoints(request: PointsEstimateRequest) {
    return this.#ask('Estimate points', PointsEstimateSchema, '/public/points-estimate', {
      method: 'POST',
      body: request,
    });
  }

  getReferralDetails(subscriptionId: string) {
    return this.#ask('Get referral details', ReferralDetailsSchema, '/subscriptions/referral-details', {
      subscriptionId,
    });
  }

  validateReferralCode(code: string) {
    return this.#ask('Validate referral code', ReferralCodeCheckSchema, '/public/referral-code/validate', {
      query: { code },
    });
  }

  /**
   * A failed answer with a message is thrown with that message as the error text, ready to be
   * shown; otherwise the text is `Apply referral code failed:` and the status.
   */
  async applyReferralCode(body: { referralCode: string }, subscriptionId: string): Promise<void> {
    await this.#tell(
      'Apply referral code',
      '/wr/subscriptions/apply-referral',
      { body, subscriptionId },
      refuseInWords,
    );
  }

  validateBonusCode(code: string, subscriptionId: string) {
    return this.#ask('Validate bonus code', BonusCodeCheckSchema, '/rewards/bonus-code/validate', {
      query: { code },
      subscriptionId,
    });
  }

  async applyBonusCode(body: { bonusCode: string }, subscriptionId: string): Promise<void> {
    await this.#tell('Apply bonus code', '/wr/rewards/apply-bonus-code', { body, subscriptionId }, refuseInWords);
  }

  getActivePointsBoosts(seasonId: string, subscriptionId: string) {
    return this.#ask('Get active boosts', PointsBoostsSchema, `/seasons/${encode(seasonId)}/active-boosts`, {
      subscriptionId,
    });
  }

  getUnlockedRewards(seasonId: string, subscriptionId: string) {
    return this.#ask('Get unlocked rewards', UnlockedRewardsSchema, `/seasons/${encode(seasonId)}/unlocked-rewards`, {
      subscriptionId,
    });
  }

  /**
   * `details` defaults to an empty object, which is still sent as the JSON body `{}`.
   */
  async claimReward(rewardId: string, subscriptionId: string, details: ClaimDetails = {}): Promise<void> {
    const path = `/wr/rewards/${encode(rewardId)}/claim`;
    await this.#tell('Claim reward', path, { body: details, subscriptionId }, refuseInWords);
  }

  getSeasonOneTivraRewardTokens(subscriptionId: string) {
    return this.#ask(
      'Get Season 1 Tivra reward tokens',
      TivraTokensSchema,
      '/rewards/season-1/tivra-tokens',
      { subscriptionId },
      ({ status }) => {
        // Throws for each failed status that reaches it, so the generic text from `checkSuccess`
        // is never used for this operation. A 403 does not get this far.
        throw new RewardsRefusalError(`Failed to get Season 1 Tivra reward tokens: ${status}`, status);
      },
    );
  }

  /**
   * Goes through `#ask`, so a 404 is an error here, while the dashboards and the multiplier below
   * go through `#find` and give null for it.
   */
  getVipFees(subscriptionId: string) {
    return this.#ask('Get VIP fees', VipFeesSchema, '/vip/fees', { subscriptionId });
  }

  getVIPDashboard(subscriptionId: string) {
    return this.#find('Get VIP dashboard', VipDashboardSchema, '/vip/dashboard', { subscriptionId });
  }

  getVipRefereeDashboard(subscriptionId: string) {
    return this.#find('Get VIP referee dashboard', VipRefereeDashboardSchema, '/vip/referee-dashboard', {
      subscriptionId,
    });
  }

  getVipEquityMultiplier(subscriptionId: string, equityUsd: string) {
    return this.#find('Get VIP equity multiplier', VipEquityMultiplierSchema, '/vip/equity-multiplier', {
      query: { equityUsd },
      subscriptionId,
    });
  }

  /**
   * `type` is required here, whereas a null `cursor` is simply not sent.
   */
  getVipTransactions(subscriptionId: string, type: string, cursor: string | null) {
    return this.#ask('Get VIP transactions', VipTransactionsPageSchema, '/vip/transactions', {
      query: { type, cursor },
      subscriptionId,
    });
  }

  async getVipTransactionsLastUpdated(subscriptionId: string, type: string): Promise<Date | null> {
    const request = { query: { type }, subscriptionId };
    const path = '/vip/transactions/last-updated';
    return (await this.#ask('Get VIP transactions last updated', LastUpdatedSchema, path, request)).lastUpdated;
  }

  getBenefits(subscriptionId: string, limit: number) {
    return this.#ask('Get benefits', BenefitsSchema, '/benefits/list', { query: { limit }, subscriptionId });
  }

  async postBenefitImpression(
    subscriptionId: string,
    benefitId: number,
    benefitType: string,
    walletAddress?: string,
  ): Promise<void> {
    // Spreading undefined or an empty string adds no key, so `walletAddress` is absent from the
    // body when it is missing or empty.
    const body = { benefitId, benefitType, ...(walletAddress && { walletAddress }) };
    await this.#tell('Post benefit impression', '/benefits/impression', { body, subscriptionId });
  }

  getClientVersionRequirements() {
    return this.#ask(
      'Get client version requirements',
      ClientVersionRequirementsSchema,
      '/public/client-version-requirements',
    );
  }

  getCampaigns(subscriptionId: string) {
    return this.#ask('Get campaigns', CampaignsSchema, '/subscriptions/campaigns', { subscriptionId });
  }

  /**
   * Besides joining, this returns the participant status parsed with the same schema as
   * `getCampaignParticipantStatus`, so the caller can use it without a second request.
   */
  optInToCampaign(subscriptionId: string, campaignId: string) {
    return this.#ask(
      'Opt in to campaign',
      CampaignParticipantStatusSchema,
      `/wr/campaigns/${encode(campaignId)}/opt-in`,
      { method: 'POST', body: {}, subscriptionId },
      refuseInWords,
    );
  }

  getCampaignParticipantStatus(subscriptionId: string, campaignId: string) {
    const path = `/subscriptions/campaigns/${encode(campaignId)}/status`;
    return this.#ask('Get campaign participant status', CampaignParticipantStatusSchema, path, { subscriptionId });
  }

  /**
   * Calls `#request` directly because a 409 is an expected result here, not a failure. It has to
   * be tested before `checkSuccess`, which would throw for it. The body of a successful answer is
   * not read.
   */
  async registerMoneyAccountBinding(
    subscriptionId: string,
    moneyAccountAddress: string,
  ): Promise<'bound' | 'conflict'> {
    const body = { moneyAccountAddress };
    const answer = await this.#request('/wr/money-account/binding', { method: 'POST', body, subscriptionId });
    if (answer.status === 409) return 'conflict';
    checkSuccess('Register Money Account binding', answer);
    return 'bound';
  }

  getOndoCampaignLeaderboard(campaignId: string) {
    const path = `/ondo-gm/${encode(campaignId)}/leaderboard`;
    return this.#ask('Get Ondo campaign leaderboard', OndoLeaderboardSchema, path);
  }

  /**
   * Null means that the back end has no entry to report; callers must tell that apart from a
   * rejected promise, which stands for a real failure.
   */
  getOndoCampaignLeaderboardPosition(campaignId: string, subscriptionId: string) {
    const path = `/ondo-gm/${encode(campaignId)}/leaderboard/me`;
    return this.#find('Get Ondo campaign leaderboard position', OndoLeaderboardPositionSchema, path, {
      subscriptionId,
    });
  }

  getOndoCampaignDeposits(campaignId: string) {
    return this.#ask('Get Ondo campaign deposits', OndoDepositsSchema, `/ondo-gm/${encode(campaignId)}/deposits`);
  }

  getOndoCampaignPortfolioPosition(campaignId: string, subscriptionId: string) {
    const path = `/ondo-gm/${encode(campaignId)}/portfolio/me`;
    return this.#find('Get Ondo campaign portfolio', OndoPortfolioSchema, path, { subscriptionId });
  }

  getOndoCampaignActivity(campaignId: string, subscriptionId: string, cursor: string | null) {
    return this.#ask('Get campaign activity', OndoActivityPageSchema, `/ondo-gm/${encode(campaignId)}/activity/me`, {
      query: { cursor },
      subscriptionId,
    });
  }

  async getOndoCampaignActivityLastUpdated(campaignId: string, subscriptionId: string): Promise<Date | null> {
    const path = `/ondo-gm/${encode(campaignId)}/activity/me/last-updated`;
    const request = { subscriptionId };
    return (await this.#ask('Get campaign activity last updated', LastUpdatedSchema, path, request)).lastUpdated;
  }

  /**
   * The four campaign kinds differ only in the path prefix, so each passes its own prefix and
   * `#getOutcome` adds the common ending `/outcome/me`.
   */
  getOndoCampaignParticipantOutcome(campaignId: string, subscriptionId: string) {
    return this.#getOutcome(`/ondo-gm/${encode(campaignId)}`, subscriptionId);
  }

  getPerpsTradingCampaignLeaderboard(campaignId: string) {
    const path = `/perps-trading/${encode(campaignId)}/leaderboard`;
    return this.#ask('Get perps trading campaign leaderboard', PerpsLeaderboardSchema, path);
  }

  getPerpsTradingCampaignLeaderboardPosition(campaignId: string, subscriptionId: string) {
    const path = `/perps-trading/${encode(campaignId)}/leaderboard/me`;
    return this.#find('Get perps trading campaign leaderboard position', PerpsLeaderboardPositionSchema, path, {
      subscriptionId,
    });
  }

  getPerpsTradingCampaignVolume(campaignId: string) {
    const path = `/perps-trading/${encode(campaignId)}/volume`;
    return this.#ask('Get perps trading campaign volume', PerpsVolumeSchema, path);
  }

  getPerpsTradingCampaignParticipantOutcome(campaignId: string, subscriptionId: string) {
    return this.#getOutcome(`/perps-trading/${encode(campaignId)}`, subscriptionId);
  }

  getPredictThePitchLeaderboard(campaignId: string) {
    const path = `/predict-the-pitch/${encode(campaignId)}/leaderboard`;
    return this.#ask('Get Predict The Pitch leaderboard', PitchLeaderboardSchema, path);
  }

  getPredictThePitchLeaderboardPosition(campaignId: string, subscriptionId: string) {
    const path = `/predict-the-pitch/${encode(campaignId)}/leaderboard/me`;
    return this.#find('Get Predict The Pitch leaderboard position', PitchLeaderboardPositionSchema, path, {
      subscriptionId,
    });
  }

  /**
   * Uses `#ask`, so unlike the leaderboard position a 404 rejects instead of giving null.
   */
  getPredictThePitchPositions(campaignId: string, subscriptionId: string) {
    const path = `/predict-the-pitch/${encode(campaignId)}/positions/me`;
    return this.#ask('Get Predict The Pitch positions', PitchPositionsSchema, path, { subscriptionId });
  }

  getPredictThePitchParticipantOutcome(campaignId: string, subscriptionId: string) {
    return this.#getOutcome(`/predict-the-pitch/${encode(campaignId)}`, subscriptionId);
  }

  getPredictThePitchPrizePool(campaignId: string) {
    const path = `/predict-the-pitch/${encode(campaignId)}/prize-pool`;
    return this.#ask('Get Predict The Pitch prize pool', PitchPrizePoolSchema, path);
  }

  getMoneyAccountSweepstakesStatsMe(campaignId: string, subscriptionId: string) {
    const path = `/money-account-sweepstakes/${encode(campaignId)}/stats/me`;
    return this.#ask('Get Money Account Sweepstakes stats', SweepstakesStatsSchema, path, { subscriptionId });
  }

  getMoneyAccountSweepstakesPrizePool(campaignId: string) {
    const path = `/money-account-sweepstakes/${encode(campaignId)}/prize-pool`;
    return this.#ask('Get Money Account Sweepstakes prize pool', SweepstakesPrizePoolSchema, path);
  }

  /** Null while none is published. */
  async getMoneyAccountSweepstakesDrawProof(campaignId: string) {
    const path = `/money-account-sweepstakes/${encode(campaignId)}/draw-proof`;
    return (await this.#find('Get Money Account Sweepstakes draw proof', DrawProofSchema, path)) ?? null;
  }

  getMoneyAccountSweepstakesParticipantOutcome(campaignId: string, subscriptionId: string) {
    return this.#getOutcome(`/money-account-sweepstakes/${encode(campaignId)}`, subscriptionId);
  }

  /**
   * Sent without a subscription, so it carries no access token. A 404 and a null body both come
   * back as null.
   */
  async getFirstPredictOnUs() {
    return (await this.#find('Get first predict on us', FirstPredictOnUsSchema, '/public/first-predict-on-us')) ?? null;
  }

  payFirstPredictionStake(
    body: AccountProof & { attemptId: string; predictAccountAddress: string },
    subscriptionId: string,
  ) {
    const request = { method: 'POST' as const, body, subscriptionId };
    // The order matters: `refuseInWords` throws for any readable message, so running it first
    // would turn an invalid timestamp into a plain refusal and the caller would lose the server
    // time needed to sign again. `checkTimestamp` returns quietly for other failures.
    return this.#ask('Pay first prediction', PaidStakeSchema, '/wr/first-predict-on-us/stake', request, (answer) => {
      checkTimestamp(answer);
      refuseInWords(answer);
    });
  }

  /**
   * Keeps one schema and one error name for all campaign kinds; `?? null` narrows an undefined
   * result to null too, so callers have a single empty value to test.
   */
  async #getOutcome(campaignPath: string, subscriptionId: string) {
    const answer = this.#find('Get campaign outcome', CampaignOutcomeSchema, `${campaignPath}/outcome/me`, {
      subscriptionId,
    });
    return (await answer) ?? null;
  }

  /**
   * Shared by login, opt-in and join. The specific errors are tried first, since callers can react
   * to them, and `describe` supplies the text for whatever remains. A successful answer that does
   * not match the session schema is reported under the name `Login` for all three.
   */
  async #signIn(
    path: string,
    body: object,
    describe: (answer: ApiAnswer) => string,
    subscriptionId?: string,
  ): Promise<RewardsSession> {
    const answer = await this.#request(path, { method: 'POST', body, subscriptionId });
    if (!answer.isSuccess) {
      checkTimestamp(answer);
      checkForAccountAlreadyRegisteredError(answer);
      throw new RewardsRefusalError(describe(answer), answer.status);
    }
    return read('Login', SessionSchema, answer);
  }

  /** Returns null if the resource does not exist. */
  async #find<Schema extends GenericSchema>(
    name: string,
    schema: Schema,
    path: string,
    request?: Request,
  ): Promise<InferOutput<Schema> | null> {
    const answer = await this.#request(path, request);
    // Must precede `checkSuccess`, which would throw for the 404. A null body counts as missing
    // only in a successful answer; a 500 with a null body still throws.
    if (answer.status === 404 || (answer.isSuccess && answer.body === null)) return null;
    checkSuccess(name, answer);
    return read(name, schema, answer);
  }

  /** `refuse` may throw a more specific error for a failed answer. */
  async #ask<Schema extends GenericSchema>(
    name: string,
    schema: Schema,
    path: string,
    request?: Request,
    refuse?: (answer: ApiAnswer) => void,
  ): Promise<InferOutput<Schema>> {
    const answer = await this.#request(path, request);
    // `refuse` need not throw. If it returns, `checkSuccess` on the next line throws the generic
    // error, so a failed answer never reaches `read`.
    if (!answer.isSuccess) refuse?.(answer);
    checkSuccess(name, answer);
    return read(name, schema, answer);
  }

  /**
   * For operations whose answer carries nothing the caller needs: the status is checked as in
   * `#ask`, but the body is not validated, so an empty answer is fine.
   */
  async #tell(name: string, path: string, request: Request, refuse?: (answer: ApiAnswer) => void): Promise<void> {
    const answer = await this.#request(path, { method: 'POST', ...request });
    if (!answer.isSuccess) refuse?.(answer);
    checkSuccess(name, answer);
  }

  /**
   * An absent body adds no `body` key at all, which matters because fetch rejects a GET that has
   * one. An empty object is truthy and is sent as `{}`.
   */
  #request(path: string, { method = 'GET', query, body, subscriptionId }: Request = {}): Promise<ApiAnswer> {
    const options = { method, ...(body && { body: JSON.stringify(body) }) };
    return this.makeRequest(`${path}${writeQuery(query)}`, options, subscriptionId);
  }

  /**
   * Returns failed answers instead of throwing, so that each caller can choose its own error from
   * the status and body. The exceptions are a 403 on a subscription request, a timeout, and errors
   * raised by the fetch itself. `endpoint` is appended to the base URL as it stands and needs its
   * leading slash and any query already in place.
   */
  async makeRequest(
    endpoint: string,
    options: Omit<RequestInit, 'headers'> & { headers?: Record<string, string> } = {},
    subscriptionId?: string,
    timeoutMs = DEFAULT_TIMEOUT_MS,
  ): Promise<ApiAnswer> {
    const { appVersion, locale, fetch: fetchFunction } = this.#options;
    const url = `${this.#baseUrl}${endpoint}`;
    // Looked up afresh for each request, so a token renewed in the meantime is used. If the lookup
    // does not succeed or the token is empty, the request still goes out, without the
    // `rewards-access-token` header, and the back end decides.
    const reading = subscriptionId === undefined ? undefined : await this.tokens.getSubscriptionToken(subscriptionId);
    // Later spreads win, so a header given in `options` replaces a default spelled the same way.
    const headers = {
      'Content-Type': 'application/json',
      ...(appVersion && { 'rewards-client-id': `${CLIENT_ID}-${appVersion}` }),
      ...(reading?.success && reading.token && { 'rewards-access-token': reading.token }),
      ...(locale && { 'Accept-Language': locale }),
      ...options.headers,
    };
    // `options` follows `credentials`, so a caller can override it, but precedes `headers`;
    // otherwise the caller's partial headers would replace the merged set and drop the token.
    const request = { credentials: 'omit' as const, ...options, headers, fetchFunction, timeoutMs };
    // The body is read for failed statuses too, since the refusal checks look for a message in it.
    const answer = await fetchAndRead(url, request, async (response) => ({
      status: response.status,
      isSuccess: response.ok,
      body: tryParseJson(await response.text()),
    })).catch((error) => {
      // Only the timeout is reworded, by default to `Request timeout after 10000ms`; any other
      // error passes through unchanged.
      throw error instanceof RequestTimeoutError ? new Error(`Request timeout after ${timeoutMs}ms`) : error;
    });
    // Runs before the `refuse` callbacks see the answer, so a message sent with a 403 is not
    // passed on. Without a subscription the 403 is returned like any other failure.
    if (answer.status === 403 && subscriptionId !== undefined) {
      throw new AuthorizationFailedError(`Authorization failed: ${answer.status}`);
    }
    return answer;
  }
}

/**
 * Keeps an identifier within one path segment: `a/b` becomes `a%2Fb` and cannot change the route.
 */
const encode = encodeURIComponent;

/**
 * Drops undefined, null and empty strings but keeps 0, so a limit of 0 is sent. `{ type: 'A&B',
 * cursor: null }` gives `?type=A%26B`, and a query with nothing left gives an empty string without
 * the question mark.
 */
function writeQuery(query: Query = {}): string {
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null && value !== '');
  return given.length > 0 ? `?${given.map(([name, value]) => `${name}=${encode(`${value}`)}`).join('&')}` : '';
}

/**
 * Returns the parsed output, not the raw body, so conversions made by a schema take effect;
 * `getDiscoverSeasons` relies on this for its dates. A mismatch is a plain `Error`, which keeps it
 * distinct from a refusal by the back end.
 */
function read<Schema extends GenericSchema>(name: string, schema: Schema, { body }: ApiAnswer): InferOutput<Schema> {
  const parsed = safeParse(schema, body);
  if (!parsed.success) throw new Error(`${name} failed: the answer could not be read`);
  return parsed.output;
}

/**
 * Last resort after the specific checks. The status is in the text and is also passed separately,
 * so callers need not parse it out.
 */
function checkSuccess(name: string, { isSuccess, status }: ApiAnswer): void {
  if (!isSuccess) throw new RewardsRefusalError(`${name} failed: ${status}`, status);
}

/**
 * Never throws on an unexpected body: undefined lets each caller fall back to a less specific
 * error.
 */
function readMessage(body: unknown): InferOutput<typeof MessageSchema> | undefined {
  const parsed = safeParse(MessageSchema, body);
  return parsed.success ? parsed.output : undefined;
}

/** The back end's own message explains to the user what is wrong with a code. */
function refuseInWords({ status, body }: ApiAnswer): void {
  const message = readMessage(body)?.message;
  // A missing or empty message returns without throwing, which leaves the error to the
  // `checkSuccess` that follows in `#ask` and `#tell`.
  if (message) throw new RewardsRefusalError(message, status);
}

/**
 * Needs both the wording and the server's time, as the error is of use only with a time to correct
 * by. The division turns milliseconds into whole seconds, rounding down: 1700000000999 becomes
 * 1700000000.
 */
function checkTimestamp({ body }: ApiAnswer): void {
  const { message, serverTimestamp } = readMessage(body) ?? {};
  if (message?.includes('Invalid timestamp') && serverTimestamp !== undefined) {
    throw new InvalidTimestampError(Math.floor(serverTimestamp / 1000));
  }
}

/**
 * Requires the 409 and the wording together, so a conflict for another reason stays a general
 * refusal. The match ignores case, and an unreadable body counts as no match.
 */
function checkForAccountAlreadyRegisteredError({ status, body }: ApiAnswer): void {
  const isRegistered = /already registered/i.test(readMessage(body)?.message ?? '');
  if (status === 409 && isRegistered) throw new AccountAlreadyRegisteredError();
}
