/*
 * Loads the dashboards of VIPs and of referred members into the rewards slice, and reads them back
 * from there. Both hooks hand their request to useLoader, which decides when it runs: on focus,
 * again when the subscription or a condition changes, and on refetch. Dashboards are stored by
 * subscription, but each kind has just one loading and one error flag. An answer is therefore
 * dropped once another subscription is selected.
 */
import type { VipDashboard, VipRefereeDashboard } from '@nembra/rewards-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import {
  setVipDashboard,
  setVipDashboardError,
  setVipDashboardLoading,
  setVipRefereeDashboard,
  setVipRefereeDashboardError,
  setVipRefereeDashboardLoading,
} from '~/reducers/rewards';
import { selectVipProgramEnabled } from '~/selectors/featureFlagController/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';

/**
 * An undefined dashboard can mean loading, failed, or no entry for this member; the two flags tell
 * these apart.
 */
export type LoadedDashboard<Dashboard> = {
  dashboard: Dashboard | undefined;
  isLoading: boolean;
  hasError: boolean;
  refetch: () => Promise<void>;
};

/** Returns a VIP's figures, or none for other members. Makes no request while `isWanted` is false. */
export function useVipDashboard({ isWanted = true } = {}): LoadedDashboard<VipDashboard> {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const { vipDashboard, vipDashboardLoading, vipDashboardError } = useSelector(({ rewards }: RootState) => rewards);
  // The callback must be memoized: useLoader depends on it, and a new function on each render
  // would start a new request each time.
  const refetch = useLoader(
    isWanted,
    useCallback(
      async (id, isShown) => {
        dispatch(setVipDashboardLoading(true));
        try {
          const dashboard = await EngineHolder.controllerMessenger.call('RewardsController:getVIPDashboard', id);
          // Checked after the wait, as the member may have switched accounts meanwhile. Without
          // the check here and below, a late answer for the old account would change the flags of
          // the new one.
          if (isShown()) dispatch(setVipDashboard({ subscriptionId: id, dashboard }));
        } catch {
          if (isShown()) dispatch(setVipDashboardError(true));
        } finally {
          if (isShown()) dispatch(setVipDashboardLoading(false));
        }
      },
      [dispatch],
    ),
  );
  return {
    dashboard: subscriptionId ? vipDashboard[subscriptionId] : undefined,
    isLoading: vipDashboardLoading,
    hasError: vipDashboardError,
    refetch,
  };
}

/** Returns the figures of a member whom a VIP has referred, or none for other members. */
export function useVipRefereeDashboard({ isWanted = true } = {}): LoadedDashboard<VipRefereeDashboard> {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const { vipRefereeDashboard, vipRefereeDashboardLoading, vipRefereeDashboardError } = useSelector(
    ({ rewards }: RootState) => rewards,
  );
  // Works like the loader above but with fields of its own, so both kinds can load at once without
  // touching each other's flags.
  const refetch = useLoader(
    isWanted,
    useCallback(
      async (id, isShown) => {
        dispatch(setVipRefereeDashboardLoading(true));
        try {
          const dashboard = await EngineHolder.controllerMessenger.call('RewardsController:getVipRefereeDashboard', id);
          if (isShown()) dispatch(setVipRefereeDashboard({ subscriptionId: id, dashboard }));
        } catch {
          if (isShown()) dispatch(setVipRefereeDashboardError(true));
        } finally {
          if (isShown()) dispatch(setVipRefereeDashboardLoading(false));
        }
      },
      [dispatch],
    ),
  );
  return {
    dashboard: subscriptionId ? vipRefereeDashboard[subscriptionId] : undefined,
    isLoading: vipRefereeDashboardLoading,
    hasError: vipRefereeDashboardError,
    refetch,
  };
}

function useLoader(isWanted: boolean, load: (subscriptionId: string, isShown: () => boolean) => Promise<void>) {
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const isOffered = useSelector(selectVipProgramEnabled);
  // Without a subscription, with the programme switched off, or when not wanted, this resolves at
  // once and leaves the state as it is.
  const refetch = useCallback(async () => {
    if (!subscriptionId || !isOffered || !isWanted) return;
    // Reads the store at the time of the call, not the value from the render, which would always
    // equal itself.
    await load(subscriptionId, () => selectRewardsSubscriptionId(store.getState()) === subscriptionId);
  }, [store, subscriptionId, isOffered, isWanted, load]);
  // The memoized callback keeps the effect from running on each render. When refetch changes while
  // the screen is in focus, the effect runs again, so switching accounts loads the new dashboard.
  // The void drops the promise, because an effect may return only a cleanup function.
  useFocusEffect(useCallback(() => void refetch(), [refetch]));
  return refetch;
}
