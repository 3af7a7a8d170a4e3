export { openRewards } from './utils/navigateToRewardsRoute';
