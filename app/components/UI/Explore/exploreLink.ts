/*
 * Turns a `trending` link into a navigation target and runs it. The query string is parsed once,
 * then checked for a full list and after that for a tab; without either, the link opens the plain
 * Explore tab. Building the target is kept apart from executing it, so the mapping can be tested
 * without navigating.
 */
import { type DeeplinkIntent, executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { EXPLORE_TAB_INDEX, type ExploreTabKey } from '~/util/navigation/openExplore';

const { EXPLORE_SITES, TRENDING_FEED, TRENDING_VIEW, WALLET } = RouteNames;

type Query = URLSearchParams;
type NamedScreen = { route: RouteName; getParams?: (query: Query) => object };
type NamedTab = { index: number; getParams?: (query: Query) => object };

/**
 * The key type includes `null` because `query.get` returns it for an absent parameter; the lookup
 * then simply finds nothing. Unlike tab names, screen names must match in case.
 */
const SCREENS = new Map<string | null, NamedScreen>([
  ['tokens', { route: WALLET.TRENDING_TOKENS_FULL_VIEW }],
  ['stocks', { route: WALLET.RWA_TOKENS_FULL_VIEW }],
  ['sites', { route: EXPLORE_SITES }],
]);

/** The full list that a link opens, such as `trending?screen=stocks`. */
export const getExploreScreen = (query: Query): NamedScreen | undefined => SCREENS.get(query.get('screen'));

/** The tab that a link opens, such as `trending?tab=crypto`. */
export function getExploreTab(query: Query): NamedTab | undefined {
  // `?tab=Crypto` becomes `crypto`. An absent parameter becomes an empty string, so the check
  // below gets a string in either case.
  const key = query.get('tab')?.toLowerCase() ?? '';
  // An own-property check is needed because `in` would also accept inherited names such as
  // `constructor`.
  return Object.hasOwn(EXPLORE_TAB_INDEX, key) ? { index: EXPLORE_TAB_INDEX[key as ExploreTabKey] } : undefined;
}

export function createTrendingDeeplinkIntent({ actionPath }: { actionPath: string }): DeeplinkIntent {
  // `trending?tab=crypto` yields `tab=crypto`. Without a `?` the second part is undefined, which
  // gives an empty query; text after a second `?` is dropped.
  const query = new URLSearchParams(actionPath.split('?', 2)[1]);
  const screen = getExploreScreen(query);
  // The list wins over the tab: `?tab=crypto&screen=stocks` opens the stocks and ignores `tab`.
  if (screen) {
    const params = screen.getParams?.(query) ?? {};
    // An empty object is left out of the target, so a list without parameters carries no `params`
    // key.
    const hasParams = Object.keys(params).length > 0;
    const { route: routeName } = screen;
    return { target: { type: 'main-stack', routeName, ...(hasParams && { params }), backTab: TRENDING_VIEW } };
  }
  const tab = getExploreTab(query);
  if (!tab) return { target: { type: 'home-tab', routeName: TRENDING_VIEW } };
  // The tab's own parameters are spread last, so they would override `initialTab` or `source` of
  // the same name.
  const params = { initialTab: tab.index, source: 'deeplink', ...tab.getParams?.(query) };
  return { target: { type: 'home-tab', routeName: TRENDING_VIEW, params: { screen: TRENDING_FEED, params } } };
}

export const handleTrendingUrl = (link: { actionPath: string }): Promise<void> =>
  executeDeeplinkIntent(createTrendingDeeplinkIntent(link));

/** Handles `trending` links: they open Explore, one of its tabs or one of its lists. */
export const exploreLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.trending'),
  open: handleTrendingUrl,
};
