export const rewardsEvents = {
  REWARDS_BENEFIT_BUTTON_CLICKED: 'Rewards Benefit Button Clicked',
  REWARDS_PAGE_BUTTON_CLICKED: 'Rewards Page Button Clicked',
  REWARDS_PAGE_VIEWED: 'Rewards Page Viewed',
  REWARDS_REWARD_CLAIMED: 'Rewards Reward Claimed',
} as const;
