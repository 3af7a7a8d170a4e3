import { NavigationHolder, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { HOME_TABS, TRENDING_VIEW } = RouteNames;

/** Tells whether the user came to the current screen from Explore. */
export class TrendingVisitTracker {
  static readonly #instance = new TrendingVisitTracker();

  static getInstance(): TrendingVisitTracker {
    return TrendingVisitTracker.#instance;
  }

  /** Screens open above the tabs, so the selected tab is the one from which they were opened. */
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
