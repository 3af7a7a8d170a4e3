import { useSelector } from 'react-redux';
import { performSignIn, performSignOut, requestProfilePairing } from '~/actions/identity';
import { selectIsSignedIn } from '~/selectors/identity';
import { selectIsUnlocked } from '~/selectors/keyringController';
import type { RootState } from '~/store/types';
import { selectMayUseProfile, selectNeedsPairing } from './conditions';

export function useSignIn() {
  const isSignedIn = useSelector(selectIsSignedIn);
  return {
    /** Without `force`, signs in only when signed out. */
    async signIn(force?: boolean): Promise<void> {
      if (force ?? !isSignedIn) await performSignIn();
    },
  };
}

export function useSignOut() {
  const isSignedIn = useSelector(selectIsSignedIn);
  return {
    signOut(): void {
      if (isSignedIn) performSignOut();
    },
  };
}

/** Signs in automatically, and pairs the profile of a new recovery phrase with that of the first one. */
export function useAutoSignIn() {
  const { signIn } = useSignIn();
  const isSignedIn = useSelector(selectIsSignedIn);
  const needsPairing = useSelector(selectNeedsPairing);
  const shouldAutoSignIn = useSelector(selectMayUseProfile) && (!isSignedIn || needsPairing);
  return {
    shouldAutoSignIn,
    async autoSignIn(): Promise<void> {
      if (!shouldAutoSignIn) return;
      if (isSignedIn) requestProfilePairing();
      else await signIn();
    },
  };
}

/** Signs out when the user has disabled outside services. While the settings have not been read, the session stays. */
export function useAutoSignOut() {
  const { signOut } = useSignOut();
  const isSignedIn = useSelector(selectIsSignedIn);
  const isUnlocked = useSelector(selectIsUnlocked);
  const isUnwanted = useSelector(
    ({ settings }: RootState) => !settings.basicFunctionalityEnabled && !settings.areUnread,
  );
  const shouldAutoSignOut = isUnwanted && isSignedIn && isUnlocked;
  return {
    shouldAutoSignOut,
    autoSignOut(): void {
      if (shouldAutoSignOut) signOut();
    },
  };
}
