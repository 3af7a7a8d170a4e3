/** Traders to follow: leaderboards, profiles and their trades. */

export { SocialServiceError, type SocialServiceErrorCode, SocialServiceErrorMessage } from './errors';
export { nameOfTrader } from './nameOfTrader';
export {
  getDefaultSocialControllerState,
  SocialController,
  type SocialControllerActions,
  type SocialControllerEvents,
  type SocialControllerMessenger,
  type SocialControllerState,
} from './SocialController';
export {
  type FeedQuery,
  type LeaderboardQuery,
  type PositionsQuery,
  SocialService,
  type SocialServiceActions,
  type SocialServiceMessenger,
  socialServiceName,
  type TraderReference,
} from './SocialService';
export {
  type FeedItem,
  type FeedPage,
  type Following,
  type Leader,
  type Position,
  type Trade,
  type TraderProfile,
  TradeStruct,
} from './schemas';
