import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

/** The tabs of Explore, by their places. */
export const EXPLORE_TAB_INDEX = { now: 0, crypto: 1, rwas: 2, macro: 3, sites: 4 } as const;
export type ExploreTabKey = keyof typeof EXPLORE_TAB_INDEX;

/** Opens Explore, at one of its tabs or as it was left. The source is reported with the change of tab. */
export function openExplore(
  navigate: NavigationReference['navigate'],
  { tab, source }: { tab?: ExploreTabKey; source?: string } = {},
): void {
  const feed = tab && { screen: RouteNames.TRENDING_FEED, params: { initialTab: EXPLORE_TAB_INDEX[tab], source } };
  navigate(RouteNames.HOME_TABS, { screen: RouteNames.TRENDING_VIEW, params: feed });
}
