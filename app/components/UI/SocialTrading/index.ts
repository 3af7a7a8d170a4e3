export { hydrateSocialFollowing } from './follow/hydrateSocialFollowing';
export { useFollowingWatch } from './follow/useFollowingWatch';
export {
  navigateToSocialLeaderboard,
  resetSocialLeaderboardOnboardingSeen,
  topTradersLink,
  traderPositionLink,
  tradersAction,
} from './frame/openTraders';
