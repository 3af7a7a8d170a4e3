export { hydrateSocialFollowing } from './follow/hydrateSocialFollowing';
export { useFollowingWatch } from './follow/useFollowingWatch';
export {
  navigateToSocialLeaderboard,
  topTradersLink,
  traderPositionLink,
  tradersAction,
} from './frame/openTraders';
