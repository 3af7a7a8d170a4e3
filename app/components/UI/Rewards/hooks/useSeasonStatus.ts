import { NoSeasonError } from '@nembra/rewards-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setSeasonStatus, setSeasonStatusError, setSeasonStatusLoading } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';
import { type RewardsEventName, useInvalidateByRewardEvents } from './useInvalidateByRewardEvents';
import { useLatestRequest } from './useLatestRequest';

const EVENTS: readonly RewardsEventName[] = [
  'RewardsController:accountLinked',
  'RewardsController:balanceUpdated',
  'RewardsController:rewardClaimed',
];

/** Loads the current season, with the member's points and tier, into the store. */
export function useSeasonStatus(): { hasNoSeason: boolean; refetch: () => Promise<void> } {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const [hasNoSeason, setHasNoSeason] = useState(false);
  const beginRequest = useLatestRequest();

  const refetch = useCallback(async () => {
    if (!subscriptionId) return;
    const request = beginRequest(subscriptionId, `season ${subscriptionId}`);
    const { seasons, seasonStatuses } = EngineHolder.context.RewardsController.state;
    const known = seasons.current && seasonStatuses[`${subscriptionId}:${seasons.current.id}`];
    // Shows the last known status first, also from an earlier run of the app.
    if (known && !store.getState().rewards.seasonId) dispatch(setSeasonStatus(known));
    dispatch(setSeasonStatusLoading(true));
    try {
      const messenger = EngineHolder.controllerMessenger;
      const season = await messenger.call('RewardsController:getSeasonMetadata', 'current');
      const status = season && (await messenger.call('RewardsController:getSeasonStatus', subscriptionId, season.id));
      if (!request.isWanted()) return;
      request.noteAnswer();
      dispatch(setSeasonStatus(status ?? undefined));
      setHasNoSeason(!status);
    } catch (error) {
      if (!request.isNewest()) return;
      // Between two seasons there is none, which is no error.
      const isBetween = error instanceof NoSeasonError;
      if (isBetween) request.noteAnswer();
      if (isBetween) dispatch(setSeasonStatus());
      else dispatch(setSeasonStatusError(handleRewardsErrorMessage(error)));
      setHasNoSeason(isBetween);
    } finally {
      if (request.isNewest()) dispatch(setSeasonStatusLoading(false));
    }
  }, [dispatch, store, beginRequest, subscriptionId]);

  const refetchSoon = useCallback(() => void refetch(), [refetch]);
  useFocusEffect(refetchSoon);
  useInvalidateByRewardEvents(EVENTS, refetchSoon);
  return { hasNoSeason, refetch };
}
