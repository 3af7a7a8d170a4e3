/*
 * Answers two separate questions from the state: which tier the member has, taken from a
 * dashboard, and whether the member is a VIP at all, taken from the subscription. Both depend on
 * the programme being switched on.
 */
import type { VipDashboard, VipTier } from '@nembra/rewards-controller';
import { useSelector } from 'react-redux';
import { selectVipProgramEnabled } from '~/selectors/featureFlagController/rewards';
import { selectRewardsControllerState, selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';

export const getCurrentVipTier = (dashboard: VipDashboard | undefined): VipTier | undefined =>
  dashboard?.tiers.find(({ status }) => status === 'current');

/** The member's VIP tier, as far as it has been heard of; null for everybody else. */
export const selectVipTier = (state: RootState): number | null => {
  const subscriptionId = selectRewardsSubscriptionId(state);
  if (!subscriptionId || !selectVipProgramEnabled(state)) return null;
  // The slice filled by the dashboard page comes first, then the controller's state, so a tier can
  // be known before that page has been opened.
  const dashboard =
    state.rewards.vipDashboard[subscriptionId] ?? selectRewardsControllerState(state)?.vipDashboard[subscriptionId];
  return getCurrentVipTier(dashboard)?.tier ?? null;
};
export const useVipTier = (): number | null => useSelector(selectVipTier);

/** Whether the programme counts the member among its VIPs. */
export const selectIsVip = (state: RootState): boolean => {
  const subscriptionId = selectRewardsSubscriptionId(state);
  const subscription = subscriptionId ? selectRewardsControllerState(state)?.subscriptions[subscriptionId] : undefined;
  // Needs no dashboard. A missing subscription or feature gives false, not undefined.
  return selectVipProgramEnabled(state) && subscription?.features?.vip?.enabled === true;
};
