import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { isSubscriptionId, setCandidateSubscriptionId } from '~/reducers/rewards';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/**
 * Keeps the store's subscription in step with the selected account: on each visit, and when the account or its
 * membership changes.
 */
export function useCandidateSubscriptionId(): { hasBegun: boolean } {
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isToRetry = useSelector(({ rewards }: RootState) => rewards.candidateSubscriptionId === 'retry');
  const active = useSelector(selectActiveRewardsAccount);
  const key = `${active?.account}:${active?.subscriptionId}`;
  const newestRun = useRef(0);
  const [hasBegun, setHasBegun] = useState(false);

  const find = useCallback(async () => {
    if (!mayAsk) return;
    const { candidateSubscriptionId } = store.getState().rewards;
    // Later requests set no "pending" state: a page below a closing sheet would be mounted again and lose its input.
    if (newestRun.current === 0 || candidateSubscriptionId === 'retry') {
      if (!isSubscriptionId(candidateSubscriptionId)) dispatch(setCandidateSubscriptionId('pending'));
    }
    setHasBegun(true);
    newestRun.current += 1;
    const run = newestRun.current;
    try {
      const id = await EngineHolder.controllerMessenger.call('RewardsController:getCandidateSubscriptionId');
      if (run === newestRun.current) dispatch(setCandidateSubscriptionId(id));
    } catch {
      // A known member stays on the screen.
      const isKnown = isSubscriptionId(store.getState().rewards.candidateSubscriptionId);
      if (run === newestRun.current && !isKnown) dispatch(setCandidateSubscriptionId('error'));
    }
  }, [dispatch, store, mayAsk]);

  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another account can belong to another subscription
    useCallback(() => void find(), [find, key]),
  );
  useEffect(() => {
    if (isToRetry) void find();
  }, [isToRetry, find]);
  return { hasBegun };
}
