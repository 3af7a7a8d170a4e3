import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectIsSignedIn } from '~/selectors/identity';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectSocialLeaderboardEnabled } from '~/selectors/socialLeaderboard';
import type { RootState } from '~/store/types';
import { hydrateSocialFollowing } from './hydrateSocialFollowing';

// Asking earlier would sign in, whose keys hold the phone up while the home opens.
const selectMayAsk = (state: RootState) =>
  selectSocialLeaderboardEnabled(state) && selectIsUnlocked(state) && selectIsSignedIn(state);

/** Learns after each unlock whom the user follows, on this phone or another. */
export function useFollowingWatch(): void {
  const mayAsk = useSelector(selectMayAsk);
  useEffect(() => {
    if (mayAsk) void hydrateSocialFollowing();
  }, [mayAsk]);
}
