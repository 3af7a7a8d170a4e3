import { type AreaSettings, world } from '../environment';

export const rewardsSettings = {
  rewardsUrl: [process.env.EXPO_PUBLIC_REWARDS_URL, `${world}/rewards`],
  /** Regions that cannot join, such as "JP,US-NY", or "none". */
  rewardsBlockedRegions: [process.env.EXPO_PUBLIC_REWARDS_BLOCKED_REGIONS, 'JP'],
  /** The programme's terms, and the page that explains it. */
  rewardsTermsUrl: [process.env.EXPO_PUBLIC_REWARDS_TERMS_URL, 'https://go.vornel.example/rewards-terms'],
  rewardsLearnMoreUrl: [process.env.EXPO_PUBLIC_REWARDS_LEARN_MORE_URL, 'https://go.vornel.example/rewards'],
  /** The site with the statistics of perps traders, which is credited beside the leaderboard. */
  hypertrackerUrl: [process.env.EXPO_PUBLIC_HYPERTRACKER_URL, 'https://hypertracker.example/'],
  rewardsWinnerEmail: [process.env.EXPO_PUBLIC_REWARDS_WINNER_EMAIL, 'winners@vornel.example'],
} satisfies AreaSettings;
