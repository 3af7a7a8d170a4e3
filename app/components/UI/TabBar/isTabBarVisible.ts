import { RouteNames } from '~/navigation/routes';

/** The routes of a navigator, as far as they have been opened. */
export type OpenRoutes = {
  index?: number;
  routes: readonly { name: string; state?: OpenRoutes }[];
};

const REWARDS_SCREENS_WITH_BAR: readonly string[] = [RouteNames.REWARDS_DASHBOARD, RouteNames.REWARDS_ONBOARDING_FLOW];

/** The browser has the whole screen, and so has every page of the rewards but their first. */
export function isTabBarVisible(tabs: OpenRoutes): boolean {
  const tab = getFocused(tabs);
  const inner = getFocused(tab?.state);
  if ([tab, inner].some((route) => route?.name.startsWith(RouteNames.BROWSER.HOME))) return false;
  if (tab?.name !== RouteNames.REWARDS_VIEW) return true;
  const page = getFocused(inner?.state)?.name;
  return page === undefined || REWARDS_SCREENS_WITH_BAR.includes(page);
}

function getFocused(state: OpenRoutes | undefined) {
  return state?.routes[state.index ?? state.routes.length - 1];
}
