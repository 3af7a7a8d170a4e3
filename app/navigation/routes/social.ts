import type { AreaRoutes } from './AreaRoutes';

const names = {
  SOCIAL_LEADERBOARD: {
    VIEW: 'SocialLeaderboardView',
    ONBOARDING: 'SocialLeaderboardOnboarding',
    PROFILE: 'SocialTraderProfile',
    POSITION: 'SocialTraderPosition',
  },
  SHEET: { TRADING_SIGNALS_SETUP: 'SheetTradingSignalsSetup' },
} as const;

const { SOCIAL_LEADERBOARD } = names;

type Params = {
  [SOCIAL_LEADERBOARD.VIEW]: { tab?: 'leaderboard' | 'feed'; source?: string } | undefined;
  [SOCIAL_LEADERBOARD.PROFILE]: { traderId: string; source?: string };
  [SOCIAL_LEADERBOARD.POSITION]: { positionId: string; source?: string };
};

export const socialRouteNames: AreaRoutes<typeof names, Params> = { names };
