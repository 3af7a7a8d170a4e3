import type { NavigationReference } from '~/navigation/NavigationHolder';
import { type RouteName, RouteNames } from '~/navigation/routes';

const { MAIN_FLOW, ONBOARDING } = RouteNames;

/**
 * Opens a screen of `MainNavigator` from anywhere, and closes the sheets above that navigator. With `pop`, an already
 * open screen is returned to. The path starts at the root, since toasts and sheets are outside of `MainNavigator`.
 */
export function openInMain(
  { navigate }: Pick<NavigationReference, 'navigate'>,
  target: { screen: RouteName; params?: object; pop?: boolean },
): void {
  navigate(ONBOARDING.HOME_NAV, { screen: MAIN_FLOW, pop: true, params: target } as object, { pop: true });
}
