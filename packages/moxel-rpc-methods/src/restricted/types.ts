/*
 * Declares types alone, so nothing here exists at run time. The method names are the same ten that
 * key `restrictedMethodSchemas`. The messenger type lists what its holder may call and subscribe
 * to: the actions of nine groups, but only the events of the keyring controller.
 */
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import type { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelInterfaceControllerActions } from '@nembra/moxel-interface-controller';
import type {
  MoxelAccountServiceActions,
  MoxelControllerActions,
  MultichainRoutingServiceActions,
} from '@nembra/moxel-utils';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { NotificationServicesControllerActions } from '@nembra/notification-services-controller';

/**
 * Written out by hand, not derived from the schema table: a new method needs an entry in both, or
 * a lookup by its name finds no schema.
 */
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

/** The messenger that sets up the permission controller. */
export type MoxelPermissionsMessenger = Messenger<
  'PermissionControllerInit',
  | AccountsControllerActions
  | ApprovalControllerActions
  | KeyringControllerActions
  | MoxelAccountServiceActions
  | MoxelControllerActions
  | MoxelInterfaceControllerActions
  | MultichainRoutingServiceActions
  | NetworkControllerActions
  | NotificationServicesControllerActions,
  KeyringControllerEvents
>;
