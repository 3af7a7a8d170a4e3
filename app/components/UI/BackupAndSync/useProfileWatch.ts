import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { selectIsOffline } from '~/selectors/connectivityController';
import type { RootState } from '~/store/types';
import { whenIdle } from '~/util/whenIdle';
import { useAutoSignIn, useAutoSignOut } from './session';
import { useAccountSyncing, useContactSyncing } from './syncing';

/** Deriving the keys blocks the app for a moment, so wait until after the user's first presses on the home. */
const DELAY_MS = 3_000;

const selectIsAwake = (state: RootState) =>
  state.engine.backgroundState.ClientController?.isUiOpen !== false && !selectIsOffline(state);

/** Keeps the wallet signed in, and its accounts and contacts in sync with the user's other phones. */
export function useProfileWatch(): void {
  const { shouldAutoSignIn, autoSignIn } = useAutoSignIn();
  const { shouldAutoSignOut, autoSignOut } = useAutoSignOut();
  const { shouldDispatchAccountSyncing, dispatchAccountSyncing } = useAccountSyncing();
  const { shouldDispatchContactSyncing, dispatchContactSyncing } = useContactSyncing();

  useOccasion(shouldAutoSignOut, autoSignOut, 0);
  // Runs after an unlock, when the app returns to the foreground or the network, and when a setting is switched on.
  const isAwake = useSelector(selectIsAwake);
  useOccasion(isAwake && shouldAutoSignIn, autoSignIn, DELAY_MS);
  useOccasion(isAwake && shouldDispatchAccountSyncing, dispatchAccountSyncing, DELAY_MS);
  useOccasion(isAwake && shouldDispatchContactSyncing, dispatchContactSyncing, DELAY_MS);
}

/** Runs `act` each time the condition becomes true, unless it becomes false again before the delay ends. */
function useOccasion(isThere: boolean, act: () => unknown, delayMs: number): void {
  const latest = useRef(act);
  latest.current = act;
  useEffect(() => {
    if (!isThere) return;
    const timer = setTimeout(() => whenIdle(() => latest.current()), delayMs);
    return () => clearTimeout(timer);
  }, [isThere, delayMs]);
}
