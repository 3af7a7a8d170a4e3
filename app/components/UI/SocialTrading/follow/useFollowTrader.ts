import { ToastSeverity, toast } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { strings } from '~/locales/i18n';
import { selectFollowingProfileIds } from '~/selectors/socialLeaderboard';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { FEED_QUERY_NAME } from '../feed/useTraderFeed';
import { renewAnswers } from '../frame/renewAnswers';
import { TRADER_PROFILE_QUERY_NAME } from '../leaderboard/queryKeys';
import { useFollowWithNotificationSetup } from './useFollowWithNotificationSetup';

const CHANGED = [[FEED_QUERY_NAME, { scope: 'following' }], [TRADER_PROFILE_QUERY_NAME]];

/**
 * Whether the user follows a trader, and a function to change that. If the back end refuses, the change is reverted and
 * reported.
 */
export function useFollowTrader(profileId: string): { isFollowing: boolean; toggleFollow: () => void } {
  const isFollowing = useSelector(selectFollowingProfileIds).includes(profileId);
  const { followWithSetup } = useFollowWithNotificationSetup();

  async function change(): Promise<void> {
    const { SocialController } = EngineHolder.context;
    try {
      await (isFollowing ? SocialController.unfollowTrader(profileId) : SocialController.followTrader(profileId));
      // The feed and the trader's number of followers have changed, so load them again.
      await renewAnswers();
      await Promise.all(CHANGED.map((queryKey) => reactQueryService.queryClient.invalidateQueries({ queryKey })));
    } catch {
      toast({ title: strings('social_leaderboard.follow_failed'), severity: ToastSeverity.Danger });
    }
  }
  return {
    isFollowing,
    toggleFollow: () => {
      playImpact(ImpactMoment.FollowToggle);
      void followWithSetup(isFollowing, change);
    },
  };
}
