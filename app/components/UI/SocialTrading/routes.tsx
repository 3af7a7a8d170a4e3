/*
 * Links the route names of social trading to their components, with full screens in one table and
 * the bottom sheet in another. Each entry hands over its component through a function, which is
 * called only when the component is needed.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { TradingSignalsSetupBottomSheet } from './follow/TradingSignalsSetupBottomSheet';
import { SocialTradersTabsView } from './frame/SocialTradersTabsView';
import { SocialLeaderboardOnboarding } from './onboarding/SocialLeaderboardOnboarding';
import { TraderPositionView } from './position/TraderPositionView';
import { TraderProfileView } from './profile/TraderProfileView';

const { SHEET, SOCIAL_LEADERBOARD } = RouteNames;

export const SOCIAL_TRADING_SCREENS: ScreenTable = {
  [SOCIAL_LEADERBOARD.VIEW]: { getComponent: () => SocialTradersTabsView },
  [SOCIAL_LEADERBOARD.ONBOARDING]: { getComponent: () => SocialLeaderboardOnboarding },
  [SOCIAL_LEADERBOARD.PROFILE]: { getComponent: () => TraderProfileView },
  [SOCIAL_LEADERBOARD.POSITION]: { getComponent: () => TraderPositionView },
};

/**
 * Kept apart from the screens so that sheets can be registered in a different way. The keys come
 * from SHEET, not from SOCIAL_LEADERBOARD.
 */
export const SOCIAL_TRADING_SHEETS: ScreenTable = {
  [SHEET.TRADING_SIGNALS_SETUP]: { getComponent: () => TradingSignalsSetupBottomSheet },
};
