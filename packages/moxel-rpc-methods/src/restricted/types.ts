import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelInterfaceControllerActions } from '@nembra/moxel-interface-controller';
import type { MoxelAccountServiceActions, MoxelControllerActions } from '@nembra/moxel-utils';

export type RestrictedMethodName =
  | 'moxel_getBip32Entropy'
  | 'moxel_getBip32PublicKey'
  | 'moxel_getBip44Entropy'
  | 'moxel_getEntropy'
  | 'moxel_manageAccounts'
  | 'moxel_dialog'
  | 'moxel_notify'
  | 'moxel_manageState'
  | 'moxel_getLocale'
  | 'wallet_moxel';

/** All that the restricted methods may ask of the wallet. */
export type MoxelPermissionsMessenger = Messenger<
  'PermissionControllerInit',
  | ApprovalControllerActions
  | KeyringControllerActions
  | MoxelAccountServiceActions
  | MoxelControllerActions
  | MoxelInterfaceControllerActions,
  KeyringControllerEvents
>;
