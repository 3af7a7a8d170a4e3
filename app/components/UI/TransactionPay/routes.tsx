import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { PayWithSheet } from './payWith/PayWithSheet';

/** They stand beside the confirmation, which they lie over. */
export const PAY_SCREENS: ScreenTable = {
  [RouteNames.CONFIRMATION_PAY_WITH_BOTTOM_SHEET]: {
    getComponent: () => PayWithSheet,
    options: addDeviceVerificationCodeScreenOptions,
  },
};
