import type { ResetState } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';

const { ROOT_NAV, NAV, ONBOARDING } = RouteNames.ONBOARDING;

/** What a reset takes to leave nothing open but the landing screen. */
export function createLandingState(params?: RouteParams[typeof ONBOARDING]): ResetState {
  return { routes: [{ name: ROOT_NAV, params: { screen: NAV, params: { screen: ONBOARDING, params } } }] };
}
