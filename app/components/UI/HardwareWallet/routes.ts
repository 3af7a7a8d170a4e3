import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { SelectHardwareWallet } from './selection/SelectHardwareWallet';

export const HARDWARE_WALLET_SCREENS: ScreenTable = {
  [RouteNames.HW.SELECT_DEVICE]: { getComponent: () => SelectHardwareWallet },
};
