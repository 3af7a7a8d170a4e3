import type { VipDashboard, VipTier } from '@nembra/rewards-controller';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { selectVipProgramEnabled } from '~/selectors/featureFlagController/rewards';
import {
  selectActiveRewardsAccount,
  selectKnownSubscriptionId,
  selectRewardsControllerState,
} from '~/selectors/rewards';
import type { RootState } from '~/store/types';

export const getCurrentVipTier = (dashboard: VipDashboard | undefined): VipTier | undefined =>
  dashboard?.tiers.find(({ status }) => status === 'current');

/** Whether the rewards programme lists the member as a VIP. */
export const selectIsVip = (state: RootState): boolean => {
  const subscriptionId = selectKnownSubscriptionId(state);
  const subscription = subscriptionId ? selectRewardsControllerState(state)?.subscriptions[subscriptionId] : undefined;
  return selectVipProgramEnabled(state) && subscription?.features?.vip?.enabled === true;
};

/** The member's VIP tier. Null for all other users, for whom no request is made. */
export function useVipTier(): number | null {
  const isVip = useSelector(selectIsVip);
  const account = useSelector(selectActiveRewardsAccount)?.account;
  const shown = useSelector((state: RootState) => {
    const subscriptionId = selectKnownSubscriptionId(state);
    return subscriptionId ? getCurrentVipTier(state.rewards.vipDashboard[subscriptionId])?.tier : undefined;
  });
  const { value } = useAsyncResult(async () => {
    if (!isVip || !account || shown) return null;
    return EngineHolder.controllerMessenger.call('RewardsController:getVipTierForAccount', account);
  }, [isVip, account, shown]);
  return isVip ? (shown ?? value ?? null) : null;
}
