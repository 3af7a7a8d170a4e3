import { RouteNames } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

const { CONFIRMATION_REQUEST_MODAL, FULL_SCREEN_CONFIRMATIONS, LOCK_SCREEN, ONBOARDING } = RouteNames;

/**
 * Whether something is open that has to end before a link may show itself. A login and a setup end with a reset, which
 * would take the link's sheet away again; and a payment that waits for its confirmation would be taken for the link's.
 */
export const isCovered = () =>
  isRouteOpen(
    LOCK_SCREEN,
    ONBOARDING.LOGIN,
    ONBOARDING.REHYDRATE,
    ONBOARDING.ROOT_NAV,
    ONBOARDING.SUCCESS_FLOW,
    CONFIRMATION_REQUEST_MODAL,
    ...Object.values(FULL_SCREEN_CONFIRMATIONS),
  );
