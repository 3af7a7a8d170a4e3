import { type Following, nameOfTrader } from '@nembra/social-controllers';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { selectFollowingProfileIds, selectSocialLeaderboardEnabled } from '~/selectors/socialLeaderboard';

export type FollowedTrader = { id: string; name: string; address: string; imageUrl?: string | null };

/**
 * The traders that the user follows, with name and image. A trader is shown with the profile id until the name has
 * loaded.
 */
export function useFollowedTraders() {
  const ids = useSelector(selectFollowingProfileIds);
  const isOffered = useSelector(selectSocialLeaderboardEnabled);
  const { data, isLoading, isError, refetch } = useQuery<Following>({
    queryKey: ['SocialService:fetchFollowing'],
    enabled: isOffered && ids.length > 0,
  });
  const traders = useMemo((): FollowedTrader[] => {
    const known = new Map(data?.following.map((trader) => [trader.profileId, trader]));
    return ids.map((id) => {
      const trader = known.get(id);
      return {
        id,
        address: trader?.address || id,
        name: trader ? nameOfTrader(trader) : id,
        imageUrl: trader?.imageUrl,
      };
    });
  }, [ids, data]);
  return { traders, isLoading, hasFailed: isError && !data, refetch };
}
