import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { selectSocialLeaderboardEnabled } from '~/selectors/socialLeaderboard';
import { hydrateSocialFollowing } from './hydrateSocialFollowing';

/** Learns after each unlock whom the user follows, on this phone or another. */
export function useFollowingWatch(): void {
  const isOffered = useSelector(selectSocialLeaderboardEnabled);
  useEffect(() => {
    if (isOffered) void hydrateSocialFollowing();
  }, [isOffered]);
}
