import { RouteNames } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

const { BRIDGE, CONFIRMATION_REQUEST_MODAL, FULL_SCREEN_CONFIRMATIONS, LOCK_SCREEN, ONBOARDING, SHEET } = RouteNames;

/**
 * Whether something is open that has to end before a link may show itself. A login and a setup end with a reset, which
 * would take the link's sheet away again; a payment that waits for its confirmation would be taken for the link's; and a
 * device is asked for nothing further once its steps have closed.
 */
export const isCovered = () =>
  isRouteOpen(
    LOCK_SCREEN,
    ONBOARDING.LOGIN,
    ONBOARDING.REHYDRATE,
    ONBOARDING.ROOT_NAV,
    ONBOARDING.SUCCESS_FLOW,
    CONFIRMATION_REQUEST_MODAL,
    BRIDGE.HARDWARE_STEPS,
    SHEET.HARDWARE_STEPS,
    ...Object.values(FULL_SCREEN_CONFIRMATIONS),
  );
