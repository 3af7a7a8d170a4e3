import { type RouteName, RouteNames } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

/** The routes that show requests. The one on top shows further requests by itself. */
export const CONFIRMATION_ROUTES: readonly RouteName[] = [
  RouteNames.CONFIRMATION_REQUEST_MODAL,
  ...Object.values(RouteNames.FULL_SCREEN_CONFIRMATIONS),
];

/** Whether a confirmation is open, even if a sheet covers it. */
export const isConfirmationOpen = (): boolean => isRouteOpen(...CONFIRMATION_ROUTES);
