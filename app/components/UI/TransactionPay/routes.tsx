import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { PayWithSheet } from './payWith/PayWithSheet';

/** These sheets are in the same navigator as the confirmation, and open over it. */
export const PAY_SCREENS: ScreenTable = {
  [RouteNames.CONFIRMATION_PAY_WITH_BOTTOM_SHEET]: {
    getComponent: () => PayWithSheet,
    options: addDeviceVerificationCodeScreenOptions,
  },
};
