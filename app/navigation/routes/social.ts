import type { AreaRoutes } from './AreaRoutes';

const names = {
  SOCIAL_LEADERBOARD: {
    VIEW: 'SocialLeaderboardView',
    ONBOARDING: 'SocialLeaderboardOnboarding',
  },
} as const;

export const socialRouteNames: AreaRoutes<typeof names> = { names };
