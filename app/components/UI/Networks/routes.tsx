import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { NetworkDetailsView } from './details/NetworkDetailsView';
import { NetworksManagementView } from './management/NetworksManagementView';
import { NetworkManager } from './manager/NetworkManager';
import { DeprecatedNetworkModal } from './selector/DeprecatedNetworkModal';
import { MultiRpcModal } from './selector/MultiRpcModal';
import { NetworkSelector } from './selector/NetworkSelector';

/** The screens and sheets of this feature folder, for the navigator. */
export const NETWORK_SCREENS: ScreenTable = {
  AddNetwork: { getComponent: () => NetworkDetailsView },
  [RouteNames.SETTINGS.NETWORKS_MANAGEMENT]: { getComponent: () => NetworksManagementView },
  [RouteNames.SHEET.NETWORK_MANAGER]: { getComponent: () => NetworkManager, options: asSheet },
  [RouteNames.SHEET.NETWORK_SELECTOR]: { getComponent: () => NetworkSelector, options: asSheet },
  [RouteNames.MODAL.DEPRECATED_NETWORK]: { getComponent: () => DeprecatedNetworkModal, options: asSheet },
  [RouteNames.MODAL.MULTI_RPC_MIGRATION_MODAL]: { getComponent: () => MultiRpcModal, options: asSheet },
};
