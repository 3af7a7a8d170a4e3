import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { fullScreenModalSlideFromBottomNativeOptions } from '~/util/navigation/nativeStackOptions';
import { ConnectLedger } from './ledger/ConnectLedger';
import { ConnectQRHardware } from './qr/ConnectQRHardware';
import { SelectHardwareWallet } from './selection/SelectHardwareWallet';

export const HARDWARE_WALLET_SCREENS: ScreenTable = {
  [RouteNames.HW.SELECT_DEVICE]: { getComponent: () => SelectHardwareWallet },
  [RouteNames.HW.CONNECT_LEDGER]: { getComponent: () => ConnectLedger },
  [RouteNames.HW.CONNECT_QR_DEVICE]: {
    getComponent: () => ConnectQRHardware,
    options: fullScreenModalSlideFromBottomNativeOptions,
  },
};
