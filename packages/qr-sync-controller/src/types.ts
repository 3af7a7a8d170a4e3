/*
 * Types the contract over which a QR sync controller and its provisioning service talk to each
 * other; nothing here runs. `ActionsOf` turns each table of methods into messenger actions, so a
 * method added to a table also joins the unions built from it. The calls go both ways: the
 * controller may ask the service to import secrets, and the service may call the controller's
 * actions back. The two messenger types list what each side may call or hear.
 */
import type { AccountTreeControllerActions } from '@nembra/account-tree-controller';
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MultichainAccountServiceActions } from '@nembra/multichain-account-service';
import type { QrSyncPhase, QrSyncProvisioningStatus, QrSyncSyncFlow } from './constants';
import type { QrSyncError, QrSyncProvisioningMetadata, QrSyncSecretImport } from './protocol';

/** The visible and stored state of a sync. It never contains the received secrets. */
export type QrSyncControllerState = {
  phase: QrSyncPhase;
  syncFlow: QrSyncSyncFlow | null;
  /** The code that the phone shows, and the source asks for. */
  otp: string | null;
  connectionStatus: 'connecting' | 'connected' | 'disconnected';
  provisioningMetadata: QrSyncProvisioningMetadata | null;
  provisioningStatus: QrSyncProvisioningStatus | null;
  /**
   * True while the received secrets are put into the vault. If it is still true after a restart, some may be missing.
   */
  isImporting: boolean;
  error: QrSyncError | null;
};

/**
 * The union has no discriminant, so an object with both keys also compiles. Tell the cases apart
 * with an `in` check.
 */
export type QrSyncEnrichment = { entropySource: string } | { accountAddress: string };

export type QrSyncControllerMethods = {
  importRemainingSecrets(): Promise<number[]>;
  enrichProvisioningEntry(index: number, enrichment: QrSyncEnrichment): void;
  markProvisioningFailed(): void;
  completeProvisioning(): void;
};

export type QrSyncControllerActions =
  | ControllerGetStateAction<'QrSyncController', QrSyncControllerState>
  | ActionsOf<'QrSyncController', QrSyncControllerMethods>;
export type QrSyncControllerEvents = ControllerStateChangeEvent<'QrSyncController', QrSyncControllerState>;

/**
 * The signature is written out here, so the controller can be typed against this action without
 * importing the service.
 */
export type QrSyncProvisioningServiceActions = ActionsOf<
  'QrSyncProvisioningService',
  { importSecretsToVault(secrets: QrSyncSecretImport[]): Promise<number[]> }
>;

/**
 * Of the keyring's events just the lock event is let through. A handler for another one needs it
 * added here first.
 */
export type QrSyncControllerMessenger = Messenger<
  'QrSyncController',
  QrSyncControllerActions | QrSyncProvisioningServiceActions,
  QrSyncControllerEvents | Extract<KeyringControllerEvents, { type: 'KeyringController:lock' }>
>;

/**
 * `Extract` drops a name that matches nothing without an error, so a misspelled or renamed action
 * only shows up where it is called.
 */
type Called = Extract<
  AccountsControllerActions | AccountTreeControllerActions | KeyringControllerActions | MultichainAccountServiceActions,
  {
    type:
      | 'MultichainAccountService:createMultichainAccountGroup'
      | 'MultichainAccountService:createMultichainAccountGroups'
      | 'MultichainAccountService:createMultichainAccountWallet'
      | 'MultichainAccountService:alignWallet'
      | 'KeyringController:getState'
      | 'KeyringController:importAccountWithStrategy'
      | 'AccountTreeController:getAccountWalletObjects'
      | 'AccountTreeController:syncWithUserStorage'
      | 'AccountTreeController:setAccountWalletName'
      | 'AccountTreeController:setAccountGroupNames'
      | 'AccountTreeController:setAccountGroupPinned'
      | 'AccountTreeController:setAccountGroupHidden'
      | 'AccountsController:getAccountByAddress';
  }
>;

export type QrSyncProvisioningServiceMessenger = Messenger<
  'QrSyncProvisioningService',
  QrSyncProvisioningServiceActions | QrSyncControllerActions | Called
>;
