import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

/** The index of each tab of Explore. */
export const EXPLORE_TAB_INDEX = { now: 0, crypto: 1, rwas: 2, macro: 3, sites: 4 } as const;
export type ExploreTabKey = keyof typeof EXPLORE_TAB_INDEX;

/** Opens Explore at the given tab, or at the last one. The source is reported to analytics with the change of tab. */
export function openExplore(
  navigate: NavigationReference['navigate'],
  { tab, source }: { tab?: ExploreTabKey; source?: string } = {},
): void {
  const feed = tab && { screen: RouteNames.TRENDING_FEED, params: { initialTab: EXPLORE_TAB_INDEX[tab], source } };
  navigate(RouteNames.HOME_TABS, { screen: RouteNames.TRENDING_VIEW, params: feed });
}
