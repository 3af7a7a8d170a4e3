import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';

const { MAIN_FLOW, ONBOARDING } = RouteNames;

/**
 * Opens a screen of `MainNavigator` over the tabs from anywhere, and closes what lies over them all. With `pop` an open
 * one is gone back to. It is named from the root, since a toast or a sheet lies outside the navigator of these screens.
 */
export function openInMain(
  { navigate }: Pick<NavigationReference, 'navigate'>,
  target: { screen: RouteName; params?: object; pop?: boolean },
): void {
  navigate(ONBOARDING.HOME_NAV, { screen: MAIN_FLOW, pop: true, params: target } as object, { pop: true });
}
