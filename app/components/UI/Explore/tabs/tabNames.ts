import { EXPLORE_TAB_INDEX, type ExploreTabKey } from '~/util/navigation/openExplore';

/** Tab names in analytics and in the sections' code. The labels on the screen are translated. */
export const TAB_NAMES = { now: 'Now', crypto: 'Crypto', rwas: 'RWAs', macro: 'Macro', sites: 'Sites' } as const;
export type TabName = (typeof TAB_NAMES)[ExploreTabKey];

export const DEFAULT_TAB: TabName = TAB_NAMES.now;

export const TAB_KEYS = (Object.keys(EXPLORE_TAB_INDEX) as ExploreTabKey[]).sort(
  (one, other) => EXPLORE_TAB_INDEX[one] - EXPLORE_TAB_INDEX[other],
);
/** In the order of the tab bar. */
export const tabNames: readonly TabName[] = TAB_KEYS.map((key) => TAB_NAMES[key]);
