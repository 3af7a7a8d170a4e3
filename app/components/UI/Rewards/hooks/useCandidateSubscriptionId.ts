import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { isSubscriptionId, setCandidateSubscriptionId } from '~/reducers/rewards';
import { selectActiveRewardsAccount } from '~/selectors/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/** Keeps the store's subscription that of the selected account: on each visit, and when the account or its part in the programme changes. */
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
    // Later look-ups are made quietly: the page below a sheet that closes would else be built anew, and lose what was typed.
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
      // Whoever is known stays on the screen.
      const isKnown = isSubscriptionId(store.getState().rewards.candidateSubscriptionId);
      if (run === newestRun.current && !isKnown) dispatch(setCandidateSubscriptionId('error'));
    }
  }, [dispatch, store, mayAsk]);

  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another account may belong to another subscription
    useCallback(() => void find(), [find, key]),
  );
  useEffect(() => {
    if (isToRetry) void find();
  }, [isToRetry, find]);
  return { hasBegun };
}
