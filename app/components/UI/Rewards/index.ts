export { PerpsTradingCompetitionBanner } from './campaigns/PerpsTradingCompetitionBanner';
export { rewardsLink } from './links';
export { openRewards } from './utils/navigateToRewardsRoute';
