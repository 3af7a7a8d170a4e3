import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { HOME_TABS, TRENDING_VIEW } = RouteNames;

/** Tells whether what the user does now began in Explore. */
export class TrendingVisitTracker {
  static readonly #instance = new TrendingVisitTracker();

  static getInstance(): TrendingVisitTracker {
    return TrendingVisitTracker.#instance;
  }

  /** Screens open over the tabs, and the tab below stays the one from which they were opened. */
  get isFromTrending(): boolean {
    return getSelectedTab(NavigationHolder.navigation?.getRootState()) === TRENDING_VIEW;
  }
}

function getSelectedTab(state: ResetState | undefined): string | undefined {
  for (const { name, state: inner } of state?.routes ?? []) {
    if (name === HOME_TABS) return inner?.routes[inner.index ?? 0]?.name;
    const found = getSelectedTab(inner);
    if (found) return found;
  }
  return undefined;
}
