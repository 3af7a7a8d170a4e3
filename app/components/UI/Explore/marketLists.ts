/*
 * Opens the market lists for perps and predictions inside their own navigators. Each function
 * builds the route parameters, adding optional ones only when they have a value, and then
 * navigates to a nested screen. The navigation object is passed in, so these functions aren't
 * hooks and can be called from event handlers.
 */
import { PERPS_EVENT_VALUE, type PerpsMarketTypeFilter } from '@nembra/perps-controller';
import { PredictEventValues } from '@nembra/predict-controller';
import type { PredictEntryPoint } from '~/components/UI/Predict';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';

const { PERPS, PREDICT } = RouteNames;
/**
 * Only `navigate` is required, so a caller can pass a smaller object.
 */
type Navigation = Pick<NavigationReference, 'navigate'>;

export function navigateToPerpsMarketList(
  navigation: Navigation,
  defaultMarketTypeFilter: PerpsMarketTypeFilter = 'all',
  defaultSortOptionId?: string,
  options: { source?: string; sortDirection?: 'asc' | 'desc'; initialSearch?: string } = {},
): void {
  const { source = PERPS_EVENT_VALUE.SOURCE.EXPLORE, sortDirection, initialSearch } = options;
  // Spreading undefined or an empty string adds no key, so the target never gets a present but
  // empty option. The direction changes its name: `sortDirection: 'desc'` arrives as
  // `defaultSortDirection: 'desc'`.
  const params = {
    defaultMarketTypeFilter,
    source,
    ...(defaultSortOptionId && { defaultSortOptionId }),
    ...(sortDirection && { defaultSortDirection: sortDirection }),
    ...(initialSearch && { initialSearch }),
  };
  navigation.navigate(PERPS.ROOT, { screen: PERPS.MARKET_LIST, params });
}

/** The categories with their own tab in the list of predictions. */
const PREDICTION_TABS: readonly string[] = ['trending', 'sports', 'crypto', 'politics'];

export function navigateToPredictionsList(
  navigation: Navigation,
  category?: string,
  entryPoint: PredictEntryPoint = PredictEventValues.ENTRY_POINT.EXPLORE,
): void {
  // "sports" adds `tab: 'sports'`; an unlisted category such as "weather" adds nothing, so the
  // list opens without a chosen tab.
  const params = { entryPoint, ...(category && PREDICTION_TABS.includes(category) && { tab: category }) };
  navigation.navigate(PREDICT.ROOT, { screen: PREDICT.MARKET_LIST, params });
}

/**
 * Fixes the entry point, so callers of this function can't report another one.
 */
export const navigateToExplorePredictionsList = (navigation: Navigation, category?: string): void =>
  navigateToPredictionsList(navigation, category, PredictEventValues.ENTRY_POINT.EXPLORE);
