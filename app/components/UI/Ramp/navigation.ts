import { ActivityScreenEntryPoint } from '~/components/UI/Activity';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { RampType } from '~/reducers/fiatOrders';
import type { NavigationDetails } from '~/util/navigation/navUtils';
import { openInMain } from '~/util/navigation/openInMain';
import type { RampIntent } from '~/util/ramps';

const { HOME_TABS, RAMP, TRANSACTIONS_VIEW } = RouteNames;

/** Opens a purchase or a sale at its first screen, or at the amount if values are given. */
export function createRampNavigationDetails(
  rampType: RampType,
  params?: RampIntent,
): NavigationDetails<typeof RAMP.BUY | typeof RAMP.SELL> {
  const route = rampType === RampType.BUY ? RAMP.BUY : RAMP.SELL;
  if (!params) return [route];
  const target = { screen: RAMP.ID, params: { screen: RAMP.BUILD_QUOTE, params } };
  return [route, target as RouteParams[typeof route]];
}

export const createBuyNavigationDetails = (params?: RampIntent) => createRampNavigationDetails(RampType.BUY, params);
export const createSellNavigationDetails = (params?: RampIntent) => createRampNavigationDetails(RampType.SELL, params);

/** Follows a link of a provider. Apart from purchases and sales, it may only open the orders in Activity. */
export function handleRedirection([first]: readonly string[]): void {
  if (first !== 'activity') return;
  const { navigation } = NavigationHolder;
  const params = { redirectToOrders: true, entryPoint: ActivityScreenEntryPoint.Deeplink };
  const orders = { screen: TRANSACTIONS_VIEW, params: { screen: TRANSACTIONS_VIEW, params } };
  if (navigation) openInMain(navigation, { screen: HOME_TABS, pop: true, params: orders });
}
