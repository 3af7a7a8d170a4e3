import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

/** The sheet that erases the wallet. With `isResetWallet` (from the settings) it starts at the last question. */
export const createForgotPasswordNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.MODAL.DELETE_WALLET,
);
