import { RouteNames } from '~/navigation/routes';
import { createStack, passParams, type ScreenTable } from '~/util/navigation/createStack';
import { fullScreenModalSlideFromBottomNativeOptions } from '~/util/navigation/nativeStackOptions';
import { ConnectLedger } from './ledger/ConnectLedger';
import { ConnectQRHardware } from './qr/ConnectQRHardware';
import { SelectHardwareWallet } from './selection/SelectHardwareWallet';

const { HW } = RouteNames;

const ConnectHardwareWalletFlow = createStack({ [HW.SELECT_DEVICE]: { getComponent: () => SelectHardwareWallet } });
const LedgerConnectFlow = createStack({ [HW.LEDGER_CONNECT]: { getComponent: () => ConnectLedger } });
const ConnectQRHardwareFlow = createStack({
  ConnectQRHardware: { getComponent: () => ConnectQRHardware, initialParams: passParams },
});

export const HARDWARE_WALLET_SCREENS: ScreenTable = {
  ConnectHardwareWalletFlow: { getComponent: () => ConnectHardwareWalletFlow },
  [HW.CONNECT_LEDGER]: { getComponent: () => LedgerConnectFlow },
  [HW.CONNECT_QR_DEVICE]: {
    getComponent: () => ConnectQRHardwareFlow,
    options: fullScreenModalSlideFromBottomNativeOptions,
  },
};
