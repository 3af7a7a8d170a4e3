import type { Campaign, RewardsControllerState } from '@nembra/rewards-controller';
import {
  buildSubscriptionCampaignCompositeKey,
  type CampaignResource,
  type CampaignResourceName,
  type CampaignResources,
  isSubscriptionId,
} from '~/reducers/rewards';
import type { RootState } from '~/store/types';
import { hasMinimumRequiredVersion } from '~/util/remoteFeatureFlag';

export const selectRewardsControllerState = (state: RootState): RewardsControllerState | undefined =>
  state.engine.backgroundState.RewardsController;

/** The account whose rewards are shown. It may have a different subscription after a change. */
export const selectActiveRewardsAccount = (state: RootState) =>
  selectRewardsControllerState(state)?.activeAccount ?? null;

/** The subscription that the rewards screens use; null without one. */
export const selectRewardsSubscriptionId = ({ rewards: { candidateSubscriptionId } }: RootState): string | null =>
  isSubscriptionId(candidateSubscriptionId) ? candidateSubscriptionId : null;

/**
 * The subscription, even before the rewards screens were opened: it falls back to the one that the controller has
 * stored.
 */
export const selectKnownSubscriptionId = (state: RootState): string | null =>
  selectRewardsSubscriptionId(state) ?? selectActiveRewardsAccount(state)?.subscriptionId ?? null;

/**
 * The last loaded campaigns. Any subscription's list is used, since they are the same for all. Undefined before the
 * first load.
 */
export const selectCampaigns = (state: RootState): Campaign[] | undefined => {
  const lists = Object.values(selectRewardsControllerState(state)?.campaigns ?? {});
  const newest = Math.max(...lists.map(({ lastFetched }) => lastFetched));
  return lists.find(({ lastFetched }) => lastFetched === newest)?.campaigns;
};

export const selectCampaignParticipantStatus =
  (subscriptionId: string | null, campaignId: string | undefined) => (state: RootState) => {
    if (!subscriptionId || !campaignId) return undefined;
    const key = buildSubscriptionCampaignCompositeKey(subscriptionId, campaignId);
    return (
      state.rewards.campaignParticipantStatuses[key] ??
      selectRewardsControllerState(state)?.campaignParticipantStatus[key]
    );
  };
export const selectCampaignParticipantOptedIn =
  (subscriptionId: string | null, campaignId: string | undefined) => (state: RootState) =>
    selectCampaignParticipantStatus(subscriptionId, campaignId)(state)?.optedIn ?? false;

/** Whether the back end no longer supports this version of the app. */
export const selectIsRewardsVersionBlocked = ({ rewards: { versionGuardMinimumMobileVersion } }: RootState) =>
  versionGuardMinimumMobileVersion !== null && !hasMinimumRequiredVersion(versionGuardMinimumMobileVersion);

/** One kind of loaded data of a campaign, by the name of its map in the state. */
export const selectCampaignResource =
  <Name extends CampaignResourceName>(name: Name, campaignId: string | undefined) =>
  ({ rewards }: RootState): CampaignResource<CampaignResources[Name]> | undefined =>
    campaignId ? (rewards[name][campaignId] as CampaignResource<CampaignResources[Name]> | undefined) : undefined;

const selectData =
  <Name extends CampaignResourceName>(name: Name) =>
  (campaignId: string | undefined) =>
  (state: RootState) =>
    selectCampaignResource(name, campaignId)(state)?.data ?? null;
const selectFlag =
  (name: CampaignResourceName, flag: 'loading' | 'error') =>
  (campaignId: string | undefined) =>
  (state: RootState): boolean =>
    selectCampaignResource(name, campaignId)(state)?.[flag] ?? false;

const STATS = 'moneyAccountSweepstakesStats';
const POOLS = 'moneyAccountSweepstakesPrizePools';
const PROOFS = 'moneyAccountSweepstakesDrawProofs';

export const selectMoneyAccountSweepstakesStatsLoadingByCampaignId = selectFlag(STATS, 'loading');
export const selectMoneyAccountSweepstakesStatsErrorByCampaignId = selectFlag(STATS, 'error');
export const selectMoneyAccountSweepstakesPrizePoolByCampaignId = selectData(POOLS);
export const selectMoneyAccountSweepstakesPrizePoolLoadingByCampaignId = selectFlag(POOLS, 'loading');
export const selectMoneyAccountSweepstakesPrizePoolErrorByCampaignId = selectFlag(POOLS, 'error');
export const selectMoneyAccountSweepstakesDrawProofByCampaignId = selectData(PROOFS);
export const selectMoneyAccountSweepstakesDrawProofLoadingByCampaignId = selectFlag(PROOFS, 'loading');
export const selectMoneyAccountSweepstakesDrawProofErrorByCampaignId = selectFlag(PROOFS, 'error');
