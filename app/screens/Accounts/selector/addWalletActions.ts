import type { IconName } from '@nembra/design-system';
import type { TextKey } from '~/locales/i18n';
import { type RouteName, RouteNames } from '~/navigation/routes';
import { selectAddDeviceSyncEnabled } from '~/selectors/qrSyncController';
import type { RootState } from '~/store/types';
import { AddWalletTestIds } from '../testIds';

export type AddWalletAction = {
  testID: string;
  label: TextKey;
  iconName: IconName;
  route: RouteName;
  /** Without it, the action is always shown. */
  selectIsVisible?: (state: RootState) => boolean;
};

/** The ways to add keys to the wallet. A feature that adds one adds an entry here. */
export const ADD_WALLET_ACTIONS: readonly AddWalletAction[] = [
  {
    testID: AddWalletTestIds.IMPORT_WALLET_BUTTON,
    label: 'import_new_secret_recovery_phrase.title',
    iconName: 'Wallet',
    route: RouteNames.MULTI_SRP.IMPORT,
  },
  {
    testID: AddWalletTestIds.IMPORT_ACCOUNT_BUTTON,
    label: 'import_private_key.title',
    iconName: 'Key',
    route: 'ImportPrivateKeyView',
  },
  {
    testID: AddWalletTestIds.CONNECT_HARDWARE_BUTTON,
    label: 'hardware_wallet.selection.title',
    iconName: 'Hardware',
    route: 'ConnectHardwareWalletFlow',
  },
  {
    testID: AddWalletTestIds.LINK_NEMBRA_EXTENSION_BUTTON,
    label: 'app_settings.add_device.row_title',
    iconName: 'Scan',
    route: 'AddDeviceToWallet',
    selectIsVisible: selectAddDeviceSyncEnabled,
  },
];
