import { RouteNames } from '~/navigation/routes';

/** A navigator's state. Nested state exists only for routes that have been opened. */
export type OpenRoutes = {
  index?: number;
  routes: readonly { name: string; state?: OpenRoutes }[];
};

const REWARDS_SCREENS_WITH_BAR: readonly string[] = [RouteNames.REWARDS_DASHBOARD, RouteNames.REWARDS_ONBOARDING_FLOW];

/** False in the browser, and on all pages of the rewards except the first. */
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
