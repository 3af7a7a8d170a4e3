import { RouteNames } from '~/navigation/routes';
import { isRouteOpen } from './isRouteOpen';

const { BRIDGE, CONFIRMATION_REQUEST_MODAL, FULL_SCREEN_CONFIRMATIONS, LOCK_SCREEN, ONBOARDING, SHEET } = RouteNames;

/**
 * Whether a deep link must wait for an open screen to close. Login and setup end with a reset, which would close the
 * link's sheet; a pending confirmation could be mistaken for the link's; and closing the steps of a hardware wallet
 * ends its request.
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
