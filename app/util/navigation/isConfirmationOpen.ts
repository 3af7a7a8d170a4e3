import { type RouteName, RouteNames } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

/** Whichever of them is on top shows every request by itself. */
export const CONFIRMATION_ROUTES: readonly RouteName[] = [
  RouteNames.CONFIRMATION_REQUEST_MODAL,
  ...Object.values(RouteNames.FULL_SCREEN_CONFIRMATIONS),
];

/** Whether a request is on the screen, also below a sheet of its own. */
export const isConfirmationOpen = (): boolean => isRouteOpen(...CONFIRMATION_ROUTES);
