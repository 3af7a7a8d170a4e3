/*
 * Declares, in types alone, what the assets controller can call, offer and hear over its
 * messenger. Its own actions and events are defined first, then joined with those of the other
 * controllers into one messenger type, whose second parameter is the union of actions and whose
 * third is the union of events. Every import is type-only, so the mutual reference with the
 * controller class creates no import cycle at run time.
 */
import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { ClientControllerActions, ClientControllerEvents } from '@nembra/client-controller';
import type { ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { EarnControllerActions, EarnControllerEvents } from '@nembra/earn-controller';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelControllerActions, MoxelControllerEvents } from '@nembra/moxel-utils';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type {
  NetworkEnablementControllerActions,
  NetworkEnablementControllerEvents,
} from '@nembra/network-enablement-controller';
import type { PermissionControllerActions, PermissionControllerEvents } from '@nembra/permission-controller';
import type { CaipAssetType } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';
import type { AssetsController } from './AssetsController';
import type { BalancePush } from './pushedBalances';
import type { AssetsControllerState } from './types';

/**
 * The method names are picked by hand from the class, so a new public method cannot be called
 * through this type until its name is added here. Renaming a method in the class means renaming it
 * here too.
 */
export type AssetsControllerActions =
  | ControllerGetStateAction<'AssetsController', AssetsControllerState>
  | ActionsOf<
      'AssetsController',
      AssetsController,
      | 'addCustomAsset'
      | 'getAssets'
      | 'getExchangeRatesForBridge'
      | 'getStateForTransactionPay'
      | 'hideAsset'
      | 'setSelectedCurrency'
    >;

/**
 * The payload is a tuple with one element, so a listener receives a single object: one account
 * together with the assets found for it.
 */
export type AssetsControllerEvents =
  | ControllerStateChangeEvent<'AssetsController', AssetsControllerState>
  | EventsOf<'AssetsController', { assetsDetected: [found: { accountId: string; assetIds: CaipAssetType[] }] }>;

/**
 * These events have no matching actions in the messenger type, so pushes can be heard but not
 * requested. The payload's fields are optional and its entries unchecked, so a listener has to
 * pass them through the conversion in `pushedBalances` before they reach the state.
 */
export type BalancePushEvents = EventsOf<'AccountActivityService', { balanceUpdated: [push: BalancePush] }>;

/** The controller's own actions and events, and those of others that it uses. */
export type AssetsControllerMessenger = Messenger<
  'AssetsController',
  | AssetsControllerActions
  | AccountsControllerActions
  | AccountTreeControllerActions
  | ClientControllerActions
  | EarnControllerActions
  | KeyringControllerActions
  | MoxelControllerActions
  | NetworkControllerActions
  | NetworkEnablementControllerActions
  | PermissionControllerActions
  | RemoteFeatureFlagControllerActions,
  | AssetsControllerEvents
  | AccountsControllerEvents
  | AccountTreeControllerEvents
  | BalancePushEvents
  | ClientControllerEvents
  | ConnectivityControllerEvents
  | EarnControllerEvents
  | KeyringControllerEvents
  | MoxelControllerEvents
  | NetworkControllerEvents
  | NetworkEnablementControllerEvents
  | PermissionControllerEvents
  | RemoteFeatureFlagControllerEvents
  | TransactionControllerEvents
>;
