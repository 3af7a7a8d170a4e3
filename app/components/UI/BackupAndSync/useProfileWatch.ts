import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { RootState } from '~/store/types';
import { whenIdle } from '~/util/whenIdle';
import { useAutoSignIn, useAutoSignOut } from './session';
import { useAccountSyncing, useContactSyncing } from './syncing';

/** Making the keys holds the phone up for a moment, which must not be that of the first press on the home. */
const DELAY_MS = 3_000;

const selectIsAwake = (state: RootState) =>
  state.engine.backgroundState.ClientController?.isUiOpen !== false && !selectIsOffline(state);

/** Keeps the wallet signed in, and its accounts and contacts in step with the other phones. */
export function useProfileWatch(): void {
  const { shouldAutoSignIn, autoSignIn } = useAutoSignIn();
  const { shouldAutoSignOut, autoSignOut } = useAutoSignOut();
  const { shouldDispatchAccountSyncing, dispatchAccountSyncing } = useAccountSyncing();
  const { shouldDispatchContactSyncing, dispatchContactSyncing } = useContactSyncing();

  useOccasion(shouldAutoSignOut, autoSignOut, 0);
  // After an unlock, on return to the front or to the network, and when a switch goes on.
  const isAwake = useSelector(selectIsAwake);
  useOccasion(isAwake && shouldAutoSignIn, autoSignIn, DELAY_MS);
  useOccasion(isAwake && shouldDispatchAccountSyncing, dispatchAccountSyncing, DELAY_MS);
  useOccasion(isAwake && shouldDispatchContactSyncing, dispatchContactSyncing, DELAY_MS);
}

/** Acts each time that the condition becomes true, unless it has passed before the delay is over. */
function useOccasion(isThere: boolean, act: () => unknown, delayMs: number): void {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    if (!isThere) return;
    const timer = setTimeout(() => whenIdle(() => latest.current()), delayMs);
    return () => clearTimeout(timer);
  }, [isThere, delayMs]);
}
