/*
 * Keeps the rewards data of one subscription at a time beside fields that outlive a switch to
 * another, and turns dispatched actions into changes of both. KEPT_FIELDS decides what survives a
 * switch, PERSISTED_FIELDS what survives a restart. The generic campaign actions reach their data
 * through findEntry, which creates a campaign's entry on first use, so loading, error and data
 * need no fixed order. A linking run goes from bulkLinkStarted or bulkLinkResumed through
 * bulkLinkCounted and bulkLinkAccountResult to bulkLinkEnded.
 */
import type {
  CampaignParticipantStatus,
  GeoRewardsMetadata,
  OndoLeaderboard,
  ReferralDetails,
  SeasonStatusRecord,
  VipDashboard,
  VipRefereeDashboard,
} from '@nembra/rewards-controller';
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { REHYDRATE } from '~/actions/persist';
import { buildSubscriptionCampaignCompositeKey } from './compositeKeys';
import {
  type BulkLinkState,
  type CampaignResource,
  type CampaignResourceName,
  type CampaignResources,
  type FirstPredictionOnUsInteraction,
  OnboardingStep,
  type OndoLeaderboardResource,
  type RewardsState,
  type VipTransactionsList,
} from './types';

/**
 * `total` is null and not 0 until bulkLinkCounted runs, so an uncounted run differs from one with
 * no accounts to link. bulkLinkStarted copies this object to drop the counts of an earlier run.
 */
const NO_BULK_LINK: BulkLinkState = { status: 'idle', total: null, linked: 0, failed: 0 };
/**
 * The mark actions spread this object or set all fields themselves, so nothing of an earlier
 * attempt carries over into a new one.
 */
const NO_INTERACTION: FirstPredictionOnUsInteraction = {
  skipped: false,
  marketId: null,
  outcome: null,
  orderStatus: null,
  predictAccountAddress: null,
  transactionHash: null,
};

/** Fields that do not depend on the shown subscription. */
const KEPT_FIELDS = [
  'activeTab',
  'onboardingActiveStep',
  'onboardingReferralCode',
  'geoLocation',
  'optinAllowedForGeo',
  'optinAllowedForGeoLoading',
  'optinAllowedForGeoError',
  'hideCurrentAccountNotOptedInBanner',
  'hideUnlinkedAccountsBanner',
  'bulkLink',
  'dismissedCampaignOutcomeToasts',
  'subscribedCampaignReminders',
  'firstPredictionOnUsInteraction',
  'vipSplashAccepted',
  'vipRefereeSplashAccepted',
  'versionGuardMinimumMobileVersion',
  'versionGuardLoading',
  'versionGuardError',
] as const satisfies readonly (keyof RewardsState)[];

/** The user's answers, and a linking run that can be resumed. */
const PERSISTED_FIELDS: readonly string[] = [
  'hideCurrentAccountNotOptedInBanner',
  'hideUnlinkedAccountsBanner',
  'bulkLink',
  'dismissedCampaignOutcomeToasts',
  'subscribedCampaignReminders',
  'firstPredictionOnUsInteraction',
  'vipSplashAccepted',
  'vipRefereeSplashAccepted',
] satisfies (keyof RewardsState)[];

/**
 * A new loading state has to be added here. Otherwise isSubscriptionId takes it for an id, and
 * setCandidateSubscriptionId clears the subscription's data when that state is left.
 */
const MARKERS: readonly unknown[] = [null, '', 'pending', 'retry', 'error'];
/** Whether a candidate is the id of a subscription, and not a loading state. */
export const isSubscriptionId = (candidate: string | null): candidate is string => !MARKERS.includes(candidate);

/**
 * The lists and maps are new in each call, while NO_BULK_LINK and NO_INTERACTION are shared, which
 * works because reducers change them only through Immer drafts. TRANSIENT_REWARDS_FIELDS is taken
 * from the keys of this object, so a field needs a value here even if it is null.
 */
export const createInitialRewardsState = (): RewardsState => ({
  activeTab: null,
  onboardingActiveStep: OnboardingStep.INTRO,
  onboardingReferralCode: null,
  geoLocation: null,
  optinAllowedForGeo: null,
  optinAllowedForGeoLoading: false,
  optinAllowedForGeoError: false,
  hideCurrentAccountNotOptedInBanner: [],
  hideUnlinkedAccountsBanner: false,
  bulkLink: NO_BULK_LINK,
  dismissedCampaignOutcomeToasts: {},
  subscribedCampaignReminders: {},
  firstPredictionOnUsInteraction: NO_INTERACTION,
  vipSplashAccepted: {},
  vipRefereeSplashAccepted: {},
  versionGuardMinimumMobileVersion: null,
  versionGuardLoading: false,
  versionGuardError: false,
  candidateSubscriptionId: null,
  seasonStatusLoading: false,
  seasonStatusError: null,
  seasonId: null,
  seasonName: null,
  seasonStartDate: null,
  seasonEndDate: null,
  seasonTiers: [],
  seasonActivityTypes: [],
  seasonWaysToEarn: [],
  balanceTotal: null,
  balanceUpdatedAt: null,
  currentTier: null,
  nextTier: null,
  nextTierPointsNeeded: null,
  referralCode: null,
  refereeCount: null,
  referredByCode: null,
  isVipReferee: false,
  referredByVipCode: null,
  referralDetailsLoading: false,
  referralDetailsError: false,
  campaignParticipantStatuses: {},
  ondoCampaignLeaderboards: {},
  ondoCampaignLeaderboardPositions: {},
  ondoCampaignPortfolio: {},
  ondoCampaignActivity: {},
  ondoCampaignDeposits: {},
  perpsTradingCampaignLeaderboards: {},
  perpsTradingCampaignLeaderboardPositions: {},
  perpsTradingCampaignVolumes: {},
  predictThePitchLeaderboards: {},
  predictThePitchLeaderboardPositions: {},
  predictThePitchPositions: {},
  predictThePitchPrizePools: {},
  moneyAccountSweepstakesStats: {},
  moneyAccountSweepstakesPrizePools: {},
  moneyAccountSweepstakesDrawProofs: {},
  vipDashboard: {},
  vipDashboardLoading: false,
  vipDashboardError: false,
  vipRefereeDashboard: {},
  vipRefereeDashboardLoading: false,
  vipRefereeDashboardError: false,
  vipTransactions: {},
});

/** Fields that are not restored at the start of the app. */
export const TRANSIENT_REWARDS_FIELDS = (Object.keys(createInitialRewardsState()) as (keyof RewardsState)[]).filter(
  (field) => !PERSISTED_FIELDS.includes(field),
);

export const createEmptyCampaignResourceCacheEntry = <Data>(): CampaignResource<Data> => ({
  data: null,
  loading: false,
  error: false,
});
export const createEmptyOndoCampaignLeaderboardCacheEntry = (): OndoLeaderboardResource => ({
  ...createEmptyCampaignResourceCacheEntry<OndoLeaderboard>(),
  selectedTier: null,
});

/** Returns a campaign's entry, which is created if necessary. */
export function getOrCreateCampaignResourceCacheEntry<Data>(
  map: Record<string, CampaignResource<Data>>,
  campaignId: string,
): CampaignResource<Data> {
  // The new entry is in the map before it is returned, so what a caller then writes to it becomes
  // part of the state. Creating one writes to the map, which therefore has to be a draft and not
  // frozen state.
  map[campaignId] ??= createEmptyCampaignResourceCacheEntry();
  return map[campaignId];
}
export function getOrCreateOndoCampaignLeaderboardCacheEntry(
  map: Record<string, OndoLeaderboardResource>,
  campaignId: string,
): OndoLeaderboardResource {
  map[campaignId] ??= createEmptyOndoCampaignLeaderboardCacheEntry();
  return map[campaignId];
}

/**
 * Builds the reducer of a named error action for one map. An error drops the data, so no older
 * result stays beside it; `error: false` only clears the flag. It is defined before the slice
 * because the argument of createSlice calls it at once.
 */
const setError =
  (name: CampaignResourceName) =>
  (state: RewardsState, { payload }: PayloadAction<{ campaignId: string; error: boolean }>) => {
    const entry = findEntry(state, name, payload.campaignId);
    entry.error = payload.error;
    if (payload.error) entry.data = null;
  };

/**
 * Ondo leaderboards are created separately because their entries also need selectedTier. As a
 * missing entry is created here, an action that just sets loading or error also leaves an entry
 * behind for its campaign.
 */
function findEntry(state: RewardsState, name: CampaignResourceName, campaignId: string): CampaignResource<unknown> {
  return name === 'ondoCampaignLeaderboards'
    ? getOrCreateOndoCampaignLeaderboardCacheEntry(state[name], campaignId)
    : getOrCreateCampaignResourceCacheEntry<unknown>(state[name], campaignId);
}

/**
 * setReferralDetails copies these fields and ignores others in the payload, so a new referral
 * field has to be listed here to reach the state through it.
 */
const REFERRAL_FIELDS = [
  'referralCode',
  'refereeCount',
  'referredByCode',
  'isVipReferee',
  'referredByVipCode',
] as const;
type ReferralPayload = Partial<Pick<RewardsState, (typeof REFERRAL_FIELDS)[number]>>;
type ToldAtLeast<Status> = Partial<Omit<Status, 'lastFetched'>>;
type Market = { marketId: string; outcome: string };

/** The state of the rewards screens. The back end's data is in the controller. */
const slice = createSlice({
  name: 'rewards',
  initialState: createInitialRewardsState,
  reducers: {
    // Clears the kept and persisted fields too, unlike a change of subscription, so the banner
    // answers and the counts of a linking run are lost.
    resetRewardsState: () => createInitialRewardsState(),

    setCandidateSubscriptionId(state, { payload: next }: PayloadAction<string | null>) {
      const { candidateSubscriptionId: current } = state;
      // Only leaving a real id clears data. 'pending' to 'sub-1' keeps everything, as does setting
      // 'sub-1' again. 'sub-1' to 'sub-2' resets, and so does 'sub-1' to 'pending', after which
      // the data has to be loaded anew even if 'sub-1' returns.
      if (isSubscriptionId(current) && current !== next) {
        // A new field is cleared on a switch unless it is listed in KEPT_FIELDS, because the rest
        // comes from the initial state.
        const kept = Object.fromEntries(KEPT_FIELDS.map((field) => [field, state[field]]));
        // Immer accepts a returned replacement only if the draft was not changed, so the new id
        // goes into the returned object and not into `state`.
        return { ...createInitialRewardsState(), ...kept, candidateSubscriptionId: next };
      }
      state.candidateSubscriptionId = next;
      return undefined;
    },

    setActiveTab(state, { payload }: PayloadAction<string | null>) {
      state.activeTab = payload;
    },
    setOnboardingActiveStep(state, { payload }: PayloadAction<OnboardingStep>) {
      state.onboardingActiveStep = payload;
    },
    setOnboardingReferralCode(state, { payload }: PayloadAction<string | null>) {
      state.onboardingReferralCode = payload;
    },
    // Null metadata clears both fields. `??` keeps a `false`, so a region without opt-in stays
    // distinct from an unknown one, which is null.
    setGeoRewardsMetadata(state, { payload }: PayloadAction<GeoRewardsMetadata | null>) {
      state.geoLocation = payload?.geoLocation ?? null;
      state.optinAllowedForGeo = payload?.optinAllowedForGeo ?? null;
    },
    setGeoRewardsMetadataLoading(state, { payload }: PayloadAction<boolean>) {
      state.optinAllowedForGeoLoading = payload;
    },
    setGeoRewardsMetadataError(state, { payload }: PayloadAction<boolean>) {
      state.optinAllowedForGeoError = payload;
    },
    setVersionGuardMinimumMobileVersion(state, { payload }: PayloadAction<string | null>) {
      state.versionGuardMinimumMobileVersion = payload;
    },
    setVersionGuardLoading(state, { payload }: PayloadAction<boolean>) {
      state.versionGuardLoading = payload;
    },
    setVersionGuardError(state, { payload }: PayloadAction<boolean>) {
      state.versionGuardError = payload;
    },
    setHideCurrentAccountNotOptedInBanner(
      state,
      { payload }: PayloadAction<{ accountGroupId: string; hide: boolean }>,
    ) {
      // The search comes first so that the list holds one entry per account group: a second answer
      // for the same group changes `hide` in place.
      const known = state.hideCurrentAccountNotOptedInBanner.find(
        ({ accountGroupId }) => accountGroupId === payload.accountGroupId,
      );
      if (known) known.hide = payload.hide;
      else state.hideCurrentAccountNotOptedInBanner.push(payload);
    },
    setHideUnlinkedAccountsBanner(state, { payload }: PayloadAction<boolean>) {
      state.hideUnlinkedAccountsBanner = payload;
    },
    /** `payload` is the toast's composite key. */
    dismissCampaignOutcomeToast(state, { payload }: PayloadAction<string>) {
      state.dismissedCampaignOutcomeToasts[payload] = true;
    },
    // The presence of the key is the whole answer, so ending a reminder deletes the key instead of
    // storing false, which the type of the map rules out.
    setCampaignReminder(state, { payload }: PayloadAction<{ campaignId: string; isSubscribed: boolean }>) {
      if (payload.isSubscribed) state.subscribedCampaignReminders[payload.campaignId] = true;
      else delete state.subscribedCampaignReminders[payload.campaignId];
    },
    /** `payload` is the subscription's id. */
    acceptVipSplash(state, { payload }: PayloadAction<string>) {
      state.vipSplashAccepted[payload] = true;
    },
    acceptVipRefereeSplash(state, { payload }: PayloadAction<string>) {
      state.vipRefereeSplashAccepted[payload] = true;
    },

    // Replaces the whole status instead of merging it. A payload with only a balance therefore
    // clears the season and the tiers, and undefined clears everything. The loading flag is left
    // to setSeasonStatusLoading.
    setSeasonStatus(state, { payload }: PayloadAction<ToldAtLeast<SeasonStatusRecord> | undefined>) {
      const { season, balance, tier } = payload ?? {};
      state.seasonStatusError = null;
      state.seasonId = season?.id || null;
      state.seasonName = season?.name || null;
      state.seasonStartDate = toDate(season?.startDate);
      state.seasonEndDate = toDate(season?.endDate);
      state.seasonTiers = season?.tiers || [];
      state.seasonActivityTypes = season?.activityTypes || [];
      state.seasonWaysToEarn = season?.waysToEarn || [];
      // The type check keeps a balance of 0 as 0, where `||` would turn it into null. In
      // nextTierPointsNeeded below, 0 does become null.
      state.balanceTotal = typeof balance?.total === 'number' ? balance.total : null;
      state.balanceUpdatedAt = toDate(balance?.updatedAt);
      state.currentTier = tier?.currentTier || null;
      state.nextTier = tier?.nextTier || null;
      state.nextTierPointsNeeded = tier?.nextTierPointsNeeded || null;
    },
    setSeasonStatusLoading(state, { payload }: PayloadAction<boolean>) {
      state.seasonStatusLoading = payload;
    },
    /** Keeps the last known status. */
    setSeasonStatusError(state, { payload }: PayloadAction<string | null>) {
      state.seasonStatusError = payload;
    },
    setReferralDetails(state, { payload }: PayloadAction<ReferralPayload>) {
      for (const field of REFERRAL_FIELDS) {
        // Only fields present in the payload are written. `{ referralCode: 'ABC' }` leaves
        // refereeCount alone, while a field that is present as undefined is written as undefined,
        // so leave out what should stay.
        if (Object.hasOwn(payload, field)) Object.assign(state, { [field]: payload[field] });
      }
      state.referralDetailsLoading = false;
    },
    setReferralDetailsLoading(state, { payload }: PayloadAction<boolean>) {
      state.referralDetailsLoading = payload;
    },
    setReferralDetailsError(state, { payload }: PayloadAction<boolean>) {
      state.referralDetailsError = payload;
    },

    setCampaignParticipantStatus(
      state,
      {
        payload: { subscriptionId, campaignId, status },
      }: PayloadAction<{ subscriptionId: string; campaignId: string; status: CampaignParticipantStatus }>,
    ) {
      state.campaignParticipantStatuses[buildSubscriptionCampaignCompositeKey(subscriptionId, campaignId)] = status;
    },

    // The following actions set the loaded data of campaigns. `name` is the name of its map in the state.
    setCampaignResourceData: {
      // `prepare` ties the type of `data` to `name` where the action is created. The reducer sees
      // only the union of names and cannot check the pair, so `data` is unknown there.
      prepare: <Name extends CampaignResourceName>(payload: {
        name: Name;
        campaignId: string;
        data: CampaignResources[Name] | null;
      }) => ({ payload }),
      reducer(state, { payload }: PayloadAction<{ name: CampaignResourceName; campaignId: string; data: unknown }>) {
        const entry = findEntry(state as RewardsState, payload.name, payload.campaignId);
        // For ondoCampaignLeaderboards this does not look at the tiers; setOndoCampaignLeaderboard
        // stores the data and also adjusts selectedTier. Loading is not ended here but by
        // setCampaignResourceLoading.
        entry.data = payload.data;
        entry.error = false;
      },
    },
    setCampaignResourceLoading(
      state,
      { payload }: PayloadAction<{ name: CampaignResourceName; campaignId: string; loading: boolean }>,
    ) {
      findEntry(state as RewardsState, payload.name, payload.campaignId).loading = payload.loading;
    },
    /** Unlike the named setters, this keeps the last loaded data. */
    setCampaignResourceFailed(
      state,
      { payload }: PayloadAction<{ name: CampaignResourceName; campaignId: string; failed: boolean }>,
    ) {
      findEntry(state as RewardsState, payload.name, payload.campaignId).error = payload.failed;
    },
    setOndoCampaignLeaderboard(
      state,
      { payload }: PayloadAction<{ campaignId: string; leaderboard: OndoLeaderboard | null }>,
    ) {
      const entry = getOrCreateOndoCampaignLeaderboardCacheEntry(state.ondoCampaignLeaderboards, payload.campaignId);
      entry.data = payload.leaderboard;
      entry.error = false;
      // A selected tier that the new leaderboard still has is kept. With 'gold' selected and the
      // tiers silver and bronze, in this order, 'silver' is chosen; with a null leaderboard or no
      // tiers, 'gold' stays. Key order decides which is first, and JavaScript puts integer-like
      // keys ahead of others.
      const tiers = Object.keys(payload.leaderboard?.tiers ?? {});
      if (tiers.length > 0 && !tiers.includes(entry.selectedTier ?? '')) entry.selectedTier = tiers[0]!;
    },
    setOndoCampaignLeaderboardSelectedTier(state, { payload }: PayloadAction<{ campaignId: string; tier: string }>) {
      const entry = getOrCreateOndoCampaignLeaderboardCacheEntry(state.ondoCampaignLeaderboards, payload.campaignId);
      entry.selectedTier = payload.tier;
    },
    setPerpsTradingCampaignLeaderboardError: setError('perpsTradingCampaignLeaderboards'),
    setPerpsTradingCampaignVolumeError: setError('perpsTradingCampaignVolumes'),
    setPredictThePitchLeaderboardError: setError('predictThePitchLeaderboards'),
    setMoneyAccountSweepstakesStatsError: setError('moneyAccountSweepstakesStats'),
    setMoneyAccountSweepstakesPrizePoolError: setError('moneyAccountSweepstakesPrizePools'),
    setMoneyAccountSweepstakesDrawProofError: setError('moneyAccountSweepstakesDrawProofs'),

    /** `dashboard` is null if the subscription is not a VIP member. */
    setVipDashboard(state, { payload }: PayloadAction<{ subscriptionId: string; dashboard: VipDashboard | null }>) {
      // A missing key stands for no membership as well as for a dashboard that was not loaded. The
      // loading and error flags are single values shared by all subscriptions.
      if (payload.dashboard) state.vipDashboard[payload.subscriptionId] = payload.dashboard;
      else delete state.vipDashboard[payload.subscriptionId];
      state.vipDashboardError = false;
    },
    setVipDashboardLoading(state, { payload }: PayloadAction<boolean>) {
      state.vipDashboardLoading = payload;
    },
    setVipDashboardError(state, { payload }: PayloadAction<boolean>) {
      state.vipDashboardError = payload;
    },
    setVipRefereeDashboard(
      state,
      { payload }: PayloadAction<{ subscriptionId: string; dashboard: VipRefereeDashboard | null }>,
    ) {
      if (payload.dashboard) state.vipRefereeDashboard[payload.subscriptionId] = payload.dashboard;
      else delete state.vipRefereeDashboard[payload.subscriptionId];
      state.vipRefereeDashboardError = false;
    },
    setVipRefereeDashboardLoading(state, { payload }: PayloadAction<boolean>) {
      state.vipRefereeDashboardLoading = payload;
    },
    setVipRefereeDashboardError(state, { payload }: PayloadAction<boolean>) {
      state.vipRefereeDashboardError = payload;
    },
    /** `key` is the composite key of subscription and type. */
    setVipTransactions(state, { payload }: PayloadAction<{ key: string; changes: Partial<VipTransactionsList> }>) {
      // The merge is shallow: `results` in the changes replaces the list, so a further page has to
      // be passed joined to the earlier results. For a new key, `{ loading: true }` gives an empty
      // list with loading set.
      const none: VipTransactionsList = { results: [], cursor: null, hasMore: false, loading: false, error: false };
      state.vipTransactions[payload.key] = { ...(state.vipTransactions[payload.key] ?? none), ...payload.changes };
    },

    markFirstPredictionOnUsSkipped(state) {
      state.firstPredictionOnUsInteraction = { ...NO_INTERACTION, skipped: true };
    },
    markFirstPredictionOnUsOutcomeOpened(state, { payload }: PayloadAction<Market>) {
      // Opening an outcome sets orderStatus back to null, so an earlier failed or executed order
      // is forgotten.
      state.firstPredictionOnUsInteraction = { ...NO_INTERACTION, ...pickMarket(payload) };
    },
    markFirstPredictionOnUsOrderConfirmed(state, { payload }: PayloadAction<Market>) {
      const orderStatus = 'confirmed';
      state.firstPredictionOnUsInteraction = { ...NO_INTERACTION, ...pickMarket(payload), orderStatus };
    },
    markFirstPredictionOnUsOrderExecuted(
      state,
      { payload }: PayloadAction<Market & { predictAccountAddress: string; transactionHash: string }>,
    ) {
      const { predictAccountAddress, transactionHash } = payload;
      state.firstPredictionOnUsInteraction = {
        skipped: false,
        ...pickMarket(payload),
        orderStatus: 'executed',
        predictAccountAddress,
        transactionHash,
      };
    },
    markFirstPredictionOnUsOrderFailed(state, { payload }: PayloadAction<Market>) {
      const orderStatus = 'failed';
      state.firstPredictionOnUsInteraction = { ...NO_INTERACTION, ...pickMarket(payload), orderStatus };
    },

    // The run that links all accounts to the subscription. Its saga handles the first three actions.
    startBulkLink: () => {},
    resumeBulkLink: () => {},
    cancelBulkLink: () => {},
    bulkLinkStarted(state) {
      state.bulkLink = { ...NO_BULK_LINK, status: 'running' };
    },
    // Keeps linked and total, from which bulkLinkCounted works out the progress. `failed` returns
    // to 0 because those accounts are among the unlinked ones of the new count and would otherwise
    // be counted twice.
    bulkLinkResumed(state) {
      // Failed accounts are tried again.
      state.bulkLink = { ...state.bulkLink, status: 'running', failed: 0 };
    },
    /** `payload` is the number of accounts that are not linked yet. */
    bulkLinkCounted(state, { payload }: PayloadAction<number>) {
      // An interrupted run may not have counted its last linked account.
      const linked = Math.max(state.bulkLink.linked, (state.bulkLink.total ?? 0) - payload);
      // With total 10, linked 6 and 3 accounts left, linked becomes max(6, 10 - 3) = 7 and total
      // stays 10. If 6 are left because accounts were added, linked stays 6 and total grows to 12.
      // In a new run total is null, so linked is 0 and total is the payload.
      state.bulkLink = { ...state.bulkLink, linked, total: linked + payload };
    },
    bulkLinkAccountResult(state, { payload }: PayloadAction<{ success: boolean }>) {
      // Expects one result per account, after the count, so that linked plus failed rises towards
      // total. Reaching the total does not change the status; bulkLinkEnded does.
      state.bulkLink[payload.success ? 'linked' : 'failed'] += 1;
    },
    bulkLinkEnded(state, { payload }: PayloadAction<'interrupted' | 'failed' | 'completed'>) {
      // The counts stay, so an interrupted run can go on from them.
      state.bulkLink.status = payload;
    },
  },
  // Both fields are persisted, so they can come back describing work that stopped with the app.
  // The case reads `state` and not the action's payload, so it acts on the values that are in the
  // state by then.
  extraReducers: (builder) =>
    builder.addCase(REHYDRATE, (state) => {
      // The app has ended during the run.
      if (state.bulkLink.status === 'running') state.bulkLink.status = 'interrupted';
      // `executed` and `failed` are results and stay. marketId and outcome are also kept, so the
      // interaction still tells which prediction was tried.
      const { firstPredictionOnUsInteraction: prediction } = state;
      // It is unknown whether the prediction was paid or placed. The user is told when trying again.
      if (prediction.orderStatus === 'confirmed') prediction.orderStatus = null;
    }),
});

export const rewardsReducer = slice.reducer;
export const {
  acceptVipRefereeSplash,
  acceptVipSplash,
  bulkLinkAccountResult,
  bulkLinkCounted,
  bulkLinkEnded,
  bulkLinkResumed,
  bulkLinkStarted,
  cancelBulkLink,
  dismissCampaignOutcomeToast,
  markFirstPredictionOnUsOrderConfirmed,
  markFirstPredictionOnUsOrderExecuted,
  markFirstPredictionOnUsOrderFailed,
  markFirstPredictionOnUsOutcomeOpened,
  markFirstPredictionOnUsSkipped,
  resetRewardsState,
  resumeBulkLink,
  setActiveTab,
  setCampaignParticipantStatus,
  setCampaignReminder,
  setCampaignResourceData,
  setCampaignResourceFailed,
  setCampaignResourceLoading,
  setCandidateSubscriptionId,
  setGeoRewardsMetadata,
  setGeoRewardsMetadataError,
  setGeoRewardsMetadataLoading,
  setHideCurrentAccountNotOptedInBanner,
  setHideUnlinkedAccountsBanner,
  setMoneyAccountSweepstakesDrawProofError,
  setMoneyAccountSweepstakesPrizePoolError,
  setMoneyAccountSweepstakesStatsError,
  setOnboardingActiveStep,
  setOnboardingReferralCode,
  setOndoCampaignLeaderboard,
  setOndoCampaignLeaderboardSelectedTier,
  setPerpsTradingCampaignLeaderboardError,
  setPerpsTradingCampaignVolumeError,
  setPredictThePitchLeaderboardError,
  setReferralDetails,
  setReferralDetailsError,
  setReferralDetailsLoading,
  setSeasonStatus,
  setSeasonStatusError,
  setSeasonStatusLoading,
  setVersionGuardError,
  setVersionGuardLoading,
  setVersionGuardMinimumMobileVersion,
  setVipDashboard,
  setVipDashboardError,
  setVipDashboardLoading,
  setVipRefereeDashboard,
  setVipRefereeDashboardError,
  setVipRefereeDashboardLoading,
  setVipTransactions,
  startBulkLink,
} = slice.actions;

/**
 * createSlice forms the type from the slice's name and the reducer's key, here
 * `rewards/startBulkLink`, so renaming a reducer changes the value.
 */
export const BULK_LINK_START = startBulkLink.type;
export const BULK_LINK_RESUME = resumeBulkLink.type;
export const BULK_LINK_CANCEL = cancelBulkLink.type;

/** Converts the controller's referral details to the slice's payload. */
export const toReferralPayload = ({ totalReferees, lastFetched: _, ...details }: ReferralDetails): ReferralPayload => ({
  ...details,
  refereeCount: totalReferees,
});

/**
 * Picks the two fields so that extra properties of a payload, which TypeScript does not remove at
 * run time, stay out of the persisted interaction.
 */
const pickMarket = ({ marketId, outcome }: Market) => ({ marketId, outcome });

/**
 * A time of 0 counts as missing and gives null, like null and undefined. A string that cannot be
 * parsed gives an Invalid Date and not null.
 */
function toDate(time: number | string | Date | null | undefined): Date | null {
  return time ? new Date(time) : null;
}
