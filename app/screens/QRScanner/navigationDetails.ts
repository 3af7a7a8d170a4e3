import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

export const QRTabSwitcherScreens = { Scanner: 0, Receive: 1 } as const;

/** Opens the scanner from any screen. Only `onScanSuccess` gets the result, because it may be a secret. */
export const createQRScannerNavDetails = createNavigationDetails(RouteNames.QR_TAB_SWITCHER);
