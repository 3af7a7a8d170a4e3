import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectIsSignedIn } from '~/selectors/identity';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectSocialLeaderboardEnabled } from '~/selectors/socialLeaderboard';
import type { RootState } from '~/store/types';
import { hydrateSocialFollowing } from './hydrateSocialFollowing';

// Waits for an existing sign-in. Signing in here would block the phone with key derivation while the home screen opens.
const selectMayAsk = (state: RootState) =>
  selectSocialLeaderboardEnabled(state) && selectIsUnlocked(state) && selectIsSignedIn(state);

/** Loads the followed traders after each unlock, because they may have changed on another phone. */
export function useFollowingWatch(): void {
  const mayAsk = useSelector(selectMayAsk);
  useEffect(() => {
    if (mayAsk) void hydrateSocialFollowing();
  }, [mayAsk]);
}
