export { rewardsLink } from './links';
export { openRewards } from './utils/navigateToRewardsRoute';
