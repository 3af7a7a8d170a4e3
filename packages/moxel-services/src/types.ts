/*
 * Declares the insights state and the messenger types of the package's services. A messenger type
 * joins the service's own namespace with the actions it may call and the events it may hear,
 * including those of other controllers. The insights actions and events are derived here from the
 * state type, while the action types of the other services come from the shared Moxel utilities. A
 * service that needs another controller's action or event must first have it in its union.
 */
import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type {
  AccountAssetListUpdate,
  AccountBalancesUpdate,
  AccountsControllerActions,
  AccountTransactionsUpdate,
} from '@nembra/accounts-controller';
import type {
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { MoxelInterfaceControllerActions } from '@nembra/moxel-interface-controller';
import type {
  MoxelAccountServiceActions,
  MoxelControllerActions,
  MoxelControllerEvents,
  MultichainRoutingServiceActions,
  WebSocketServiceActions,
} from '@nembra/moxel-utils';
import type { PermissionControllerActions } from '@nembra/permission-controller';
import type { SignatureControllerEvents } from '@nembra/signature-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

/** One Moxel's opinion on one request. */
export type MoxelInsight = {
  moxelId: string;
  /**
   * True until the Moxel has answered. Until then the optional fields are absent, as in { moxelId:
   * 'npm:b', loading: true }.
   */
  loading: boolean;
  /** The interface with the Moxel's message. */
  interfaceId?: string;
  /**
   * Left out when the Moxel gives no severity; there is no lower level.
   */
  severity?: 'critical';
  /** Why there is no answer. */
  error?: string;
};

/**
 * Transactions and signature requests share one record, so clean-up for one kind must leave
 * entries of the other alone. An id disappears when its request is finished.
 */
export type MoxelInsightsControllerState = {
  /** By the id of the transaction or signature request, then by Moxel. */
  insights: Record<string, Record<string, MoxelInsight>>;
};

export type MoxelInsightsControllerActions = ControllerGetStateAction<
  'MoxelInsightsController',
  MoxelInsightsControllerState
>;
export type MoxelInsightsControllerEvents = ControllerStateChangeEvent<
  'MoxelInsightsController',
  MoxelInsightsControllerState
>;
/**
 * The signature and transaction events tell the controller when requests open and end; the
 * interface actions let it delete a Moxel's message afterwards.
 */
export type MoxelInsightsControllerMessenger = Messenger<
  'MoxelInsightsController',
  | MoxelInsightsControllerActions
  | MoxelControllerActions
  | MoxelInterfaceControllerActions
  | PermissionControllerActions,
  MoxelInsightsControllerEvents | SignatureControllerEvents | TransactionControllerEvents
>;

export type MultichainRoutingServiceMessenger = Messenger<
  'MultichainRoutingService',
  MultichainRoutingServiceActions | AccountsControllerActions | MoxelControllerActions | PermissionControllerActions
>;

/**
 * Each tuple is the argument list of an event, so subscribers get a single update object.
 */
export type MoxelAccountServiceEvents = EventsOf<
  'MoxelAccountService',
  {
    accountAssetListUpdated: [update: AccountAssetListUpdate];
    accountBalancesUpdated: [update: AccountBalancesUpdate];
    accountTransactionsUpdated: [update: AccountTransactionsUpdate];
  }
>;
/**
 * The foreign events cover unlocking, a change of the selected account group, and the removal of a
 * Moxel.
 */
export type MoxelAccountServiceMessenger = Messenger<
  'MoxelAccountService',
  | MoxelAccountServiceActions
  | AccountTreeControllerActions
  | KeyringControllerActions
  | MoxelControllerActions
  | PermissionControllerActions,
  MoxelAccountServiceEvents | AccountTreeControllerEvents | KeyringControllerEvents | MoxelControllerEvents
>;

/**
 * The Moxel events tell the service when to close sockets, and the Moxel actions carry socket
 * events to their owner.
 */
export type WebSocketServiceMessenger = Messenger<
  'WebSocketService',
  WebSocketServiceActions | MoxelControllerActions,
  MoxelControllerEvents
>;
