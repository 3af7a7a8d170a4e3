/** The rewards programme: points, tiers, campaigns and linked accounts. */

export { holdsRewardsMessage } from './accountProofs';
export { canChangeRewardsEnvUrl, REWARDS_ENV_CHANGE_ALLOWED } from './environments';
export { AccountAlreadyRegisteredError, NoSeasonError, RewardsRefusalError } from './errors';
export type { RewardsPlatform } from './Membership';
export {
  defaultRewardsControllerState,
  getRewardsControllerDefaultState,
  RewardsController,
  type RewardsControllerOptions,
} from './RewardsController';
export {
  REWARDS_DATA_SERVICE_OPERATIONS,
  RewardsDataService,
  type RewardsDataServiceActions,
  type RewardsDataServiceMessenger,
  type RewardsDataServiceOptions,
} from './RewardsDataService';
export type * from './records';
export { createSubscriptionTokens, type SubscriptionTokens } from './subscriptionTokens';
export type * from './types';
export { CampaignType, FIRST_PREDICT_ON_US_CMS_KEYS, RewardClaimStatus, SeasonRewardType } from './vocabulary';
