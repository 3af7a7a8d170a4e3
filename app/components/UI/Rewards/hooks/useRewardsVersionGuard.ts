/*
 * Asks for the client version requirements and stores the minimum mobile version, with loading and
 * error flags beside it. The hook does not compare versions itself; it only supplies the store. A
 * change of `refreshKey` or of the basic functionality setting repeats the check while the screen
 * has the focus.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { setVersionGuardError, setVersionGuardLoading, setVersionGuardMinimumMobileVersion } from '~/reducers/rewards';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** Checks whether the programme still supports this version of the app, each time the screen gets the focus. */
export function useRewardsVersionGuard({ refreshKey }: { refreshKey?: unknown } = {}) {
  const dispatch = useDispatch();
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // A ref changes at once and causes no render, so a second call in the same tick already sees it.
  // A call during a running check is dropped, not queued.
  const isRunning = useRef(false);

  const fetchVersionRequirements = useCallback(async () => {
    if (isRunning.current || !mayAsk) return;
    isRunning.current = true;
    dispatch(setVersionGuardLoading(true));
    dispatch(setVersionGuardError(false));
    try {
      const answer = await EngineHolder.controllerMessenger.call('RewardsController:getClientVersionRequirements');
      dispatch(setVersionGuardMinimumMobileVersion(answer.minimumMobileVersion ?? null));
    } catch {
      // No minimum is dispatched here, so a failed check does not itself report a new requirement.
      dispatch(setVersionGuardError(true));
    } finally {
      isRunning.current = false;
      dispatch(setVersionGuardLoading(false));
    }
  }, [dispatch, mayAsk]);

  useFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: a new key repeats the check
    useCallback(() => void fetchVersionRequirements(), [fetchVersionRequirements, refreshKey]),
  );
  return { fetchVersionRequirements };
}
