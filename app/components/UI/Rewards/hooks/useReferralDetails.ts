/*
 * Fetches the referral details on focus or on `refetch`, and puts the data, loading and error
 * states into the store. Without a subscription it leaves the store untouched. The hook returns no
 * data, so screens read it from the store.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import {
  setReferralDetails,
  setReferralDetailsError,
  setReferralDetailsLoading,
  toReferralPayload,
} from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';

/** Loads the member's referral code and referred friends into the store. */
export function useReferralDetails(): { refetch: () => Promise<void> } {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const refetch = useCallback(async () => {
    if (!subscriptionId) return;
    // Reads the store at the time of the call, because the captured `subscriptionId` stays the
    // same during the request. After a switch, neither a late answer nor a late failure may
    // overwrite the state of the new subscription.
    const isShown = () => selectRewardsSubscriptionId(store.getState()) === subscriptionId;
    dispatch(setReferralDetailsLoading(true));
    try {
      const messenger = EngineHolder.controllerMessenger;
      const details = await messenger.call('RewardsController:getReferralDetails', subscriptionId);
      if (!isShown()) return;
      dispatch(setReferralDetails(details ? toReferralPayload(details) : {}));
      dispatch(setReferralDetailsError(false));
    } catch {
      if (!isShown()) return;
      dispatch(setReferralDetailsLoading(false));
      dispatch(setReferralDetailsError(true));
    }
  }, [dispatch, store, subscriptionId]);
  useFocusEffect(useCallback(() => void refetch(), [refetch]));
  return { refetch };
}
