/*
 * Builds four moxel-related clients, each on a messenger with its own namespace and its own list
 * of delegated names. The three services take no persisted state and return null for both state
 * keys, while the insights controller returns nothing but the controller. The routing service has
 * a second messenger, used at construction, that carries its keyring access. The clients reach
 * other parts of the engine by messenger names such as MoxelController:handleRequest, so a name
 * missing from a list is not delegated to that client.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  MoxelAccountService,
  type MoxelAccountServiceMessenger,
  MoxelInsightsController,
  type MoxelInsightsControllerMessenger,
  MultichainRoutingService,
  type MultichainRoutingServiceMessenger,
  WebSocketService,
  type WebSocketServiceMessenger,
} from '@nembra/moxel-services';
import { ensureMoxelsMayStart, type KeyringMessenger, withMoxelKeyring } from '~/core/Moxels';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const webSocketService: MessengerClient<WebSocketService, WebSocketServiceMessenger> = {
  getMessenger: getWebSocketServiceMessenger,
  init: WebSocketServiceInit,
};

export function getWebSocketServiceMessenger(parent: RootMessenger): WebSocketServiceMessenger {
  const messenger: WebSocketServiceMessenger = new Messenger({ namespace: 'WebSocketService', parent });
  // The four events cover a moxel being updated, uninstalled, installed or terminated. The one
  // delegated action, handleRequest, is the way from this service to the moxels themselves.
  parent.delegate({
    messenger,
    actions: ['MoxelController:handleRequest'],
    events: [
      'MoxelController:moxelUpdated',
      'MoxelController:moxelUninstalled',
      'MoxelController:moxelInstalled',
      'MoxelController:moxelTerminated',
    ],
  });
  return messenger;
}

export function WebSocketServiceInit({ controllerMessenger }: InitRequest<WebSocketServiceMessenger>) {
  const controller = new WebSocketService({ messenger: controllerMessenger });
  // Null is set explicitly for both keys because this client is a service with no state slice
  // here: nothing is read from persistedState and nothing is named for storing.
  return { controller, memStateKey: null, persistedStateKey: null };
}

/**
 * The third type argument is the type of the init messenger. It goes with getInitMessenger, and
 * init then receives both messengers in one request.
 */
export const multichainRoutingService: MessengerClient<
  MultichainRoutingService,
  MultichainRoutingServiceMessenger,
  KeyringMessenger
> = {
  getMessenger: getMultichainRoutingServiceMessenger,
  getInitMessenger: getMultichainRoutingServiceInitMessenger,
  init: multichainRoutingServiceInit,
};

export function getMultichainRoutingServiceMessenger(parent: RootMessenger): MultichainRoutingServiceMessenger {
  const messenger: MultichainRoutingServiceMessenger = new Messenger({ namespace: 'MultichainRoutingService', parent });
  parent.delegate({
    messenger,
    actions: [
      'MoxelController:getRunnableMoxels',
      'MoxelController:handleRequest',
      'PermissionController:getPermissions',
      'AccountsController:listMultichainAccounts',
    ],
  });
  return messenger;
}

/**
 * Builds the messenger that lends keyring access to the routing service's init. Its namespace ends
 * in Init, which keeps it apart from the service's own messenger although both have the same
 * parent. It gets a single action and no events.
 */
export function getMultichainRoutingServiceInitMessenger(parent: RootMessenger): KeyringMessenger {
  const messenger: KeyringMessenger = new Messenger({ namespace: 'MultichainRoutingServiceInit', parent });
  parent.delegate({ messenger, actions: ['KeyringController:withKeyringV2Unsafe'] });
  return messenger;
}

export function multichainRoutingServiceInit({
  controllerMessenger,
  initMessenger,
}: InitRequest<MultichainRoutingServiceMessenger, KeyringMessenger>) {
  const controller = new MultichainRoutingService({
    messenger: controllerMessenger,
    // The closure binds initMessenger, so the service hands over an operation and never has to
    // name a messenger. controllerMessenger could not take its place, since no KeyringController
    // action is delegated to it.
    withMoxelKeyring: (operation) => withMoxelKeyring(initMessenger, operation),
  });
  return { controller, memStateKey: null, persistedStateKey: null };
}

export const moxelAccountService: MessengerClient<MoxelAccountService, MoxelAccountServiceMessenger> = {
  getMessenger: getMoxelAccountServiceMessenger,
  init: moxelAccountServiceInit,
};

export function getMoxelAccountServiceMessenger(parent: RootMessenger): MoxelAccountServiceMessenger {
  const messenger: MoxelAccountServiceMessenger = new Messenger({ namespace: 'MoxelAccountService', parent });
  // Here withKeyringV2Unsafe is delegated to the service's own messenger, so this client needs no
  // separate init messenger as the routing service does. The unlock, moxel and account group
  // events let the service follow changes in the state that its actions read.
  parent.delegate({
    messenger,
    actions: [
      'KeyringController:withController',
      'KeyringController:getState',
      'KeyringController:withKeyringV2Unsafe',
      'MoxelController:getState',
      'MoxelController:getRunnableMoxels',
      'MoxelController:handleRequest',
      'PermissionController:getPermissions',
      'AccountTreeController:getAccountGroupObject',
      'AccountTreeController:getSelectedAccountGroup',
    ],
    events: [
      'KeyringController:unlock',
      'MoxelController:moxelUninstalled',
      'MoxelController:stateChange',
      'AccountTreeController:selectedAccountGroupChange',
    ],
  });
  return messenger;
}

export function moxelAccountServiceInit({ controllerMessenger }: InitRequest<MoxelAccountServiceMessenger>) {
  // ensureMoxelsMayStart is passed as a function and not called here. Building the service
  // therefore does not wait for onboarding; the check runs when the service calls it.
  const controller = new MoxelAccountService({
    messenger: controllerMessenger,
    config: { moxelPlatformWatcher: { ensureOnboardingComplete: ensureMoxelsMayStart } },
  });
  return { controller, memStateKey: null, persistedStateKey: null };
}

export const moxelInsightsController: MessengerClient<MoxelInsightsController, MoxelInsightsControllerMessenger> = {
  getMessenger: getMoxelInsightsControllerMessenger,
  init: moxelInsightsControllerInit,
};

export function getMoxelInsightsControllerMessenger(parent: RootMessenger): MoxelInsightsControllerMessenger {
  const messenger: MoxelInsightsControllerMessenger = new Messenger({ namespace: 'MoxelInsightsController', parent });
  // deleteInterface belongs to the moxel interface controller, so the insights controller can have
  // an interface removed by way of the messenger, without a reference to that controller. The
  // three events report on transactions and signatures.
  parent.delegate({
    messenger,
    actions: [
      'MoxelController:getRunnableMoxels',
      'MoxelController:handleRequest',
      'PermissionController:getPermissions',
      'MoxelInterfaceController:deleteInterface',
    ],
    events: [
      'TransactionController:unapprovedTransactionAdded',
      'TransactionController:transactionStatusUpdated',
      'SignatureController:stateChange',
    ],
  });
  return messenger;
}

export function moxelInsightsControllerInit({ controllerMessenger }: InitRequest<MoxelInsightsControllerMessenger>) {
  return { controller: new MoxelInsightsController({ messenger: controllerMessenger }) };
}
