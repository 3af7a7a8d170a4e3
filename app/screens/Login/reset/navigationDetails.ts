import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

/** The sheet that erases the wallet. With `isResetWallet` it begins at the last question, as from the settings. */
export const createForgotPasswordNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.MODAL.DELETE_WALLET,
);
