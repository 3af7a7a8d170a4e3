import type { ResetState } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';

const { ROOT_NAV, NAV, ONBOARDING } = RouteNames.ONBOARDING;

/** The navigation state for a reset that leaves only the landing screen open. */
export function createLandingState(params?: RouteParams[typeof ONBOARDING]): ResetState {
  return { routes: [{ name: ROOT_NAV, params: { screen: NAV, params: { screen: ONBOARDING, params } } }] };
}
