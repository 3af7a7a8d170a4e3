import { NoSeasonError } from '@nembra/rewards-controller';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setSeasonStatus, setSeasonStatusError, setSeasonStatusLoading } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { handleRewardsErrorMessage } from '../utils/handleRewardsErrorMessage';
import { startReading } from './startReading';
import { type RewardsEventName, useInvalidateByRewardEvents } from './useInvalidateByRewardEvents';

const EVENTS: readonly RewardsEventName[] = [
  'RewardsController:accountLinked',
  'RewardsController:balanceUpdated',
  'RewardsController:rewardClaimed',
];

/** Loads the running season, with the points and the tier of the member, into the store. */
export function useSeasonStatus(): { hasNoSeason: boolean; refetch: () => Promise<void> } {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const subscriptionId = useSelector(selectRewardsSubscriptionId);
  const [hasNoSeason, setHasNoSeason] = useState(false);
  const newestRun = useRef(0);

  const refetch = useCallback(async () => {
    if (!subscriptionId) return;
    newestRun.current += 1;
    const run = newestRun.current;
    const reading = startReading(`season ${subscriptionId}`);
    const isWanted = () => !reading.isOvertaken() && selectRewardsSubscriptionId(store.getState()) === subscriptionId;
    // While a later question is under way, an answer to an earlier one still counts. Its failure does not.
    const isNewest = () => run === newestRun.current && isWanted();
    const { seasons, seasonStatuses } = EngineHolder.context.RewardsController.state;
    const known = seasons.current && seasonStatuses[`${subscriptionId}:${seasons.current.id}`];
    // What was last heard, also before the last start of the app.
    if (known && !store.getState().rewards.seasonId) dispatch(setSeasonStatus(known));
    dispatch(setSeasonStatusLoading(true));
    try {
      const messenger = EngineHolder.controllerMessenger;
      const season = await messenger.call('RewardsController:getSeasonMetadata', 'current');
      const status = season && (await messenger.call('RewardsController:getSeasonStatus', subscriptionId, season.id));
      if (!isWanted()) return;
      reading.noteAnswer();
      dispatch(setSeasonStatus(status ?? undefined));
      setHasNoSeason(!status);
    } catch (error) {
      if (!isNewest()) return;
      // Between two seasons nothing is wrong.
      const isBetween = error instanceof NoSeasonError;
      if (isBetween) reading.noteAnswer();
      if (isBetween) dispatch(setSeasonStatus());
      else dispatch(setSeasonStatusError(handleRewardsErrorMessage(error)));
      setHasNoSeason(isBetween);
    } finally {
      if (isNewest()) dispatch(setSeasonStatusLoading(false));
    }
  }, [dispatch, store, subscriptionId]);

  const refetchSoon = useCallback(() => void refetch(), [refetch]);
  useFocusEffect(refetchSoon);
  useInvalidateByRewardEvents(EVENTS, refetchSoon);
  return { hasNoSeason, refetch };
}
