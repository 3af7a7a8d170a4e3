import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions } from '~/util/navigation/nativeStackOptions';
import { AddDeviceToWallet } from './AddDeviceToWallet';
import { VerificationCode } from './VerificationCode';

export const ADD_DEVICE_SCREENS: ScreenTable = {
  AddDeviceToWallet: { getComponent: () => AddDeviceToWallet },
};

/** Also available before a wallet exists. */
export const ADD_DEVICE_ROOT_SCREENS: ScreenTable = {
  [RouteNames.SHEET.ADD_DEVICE_VERIFICATION_CODE]: {
    getComponent: () => VerificationCode,
    options: addDeviceVerificationCodeScreenOptions,
  },
};
