/*
 * Wires the moxel interface controller into the engine. One function gives the controller a
 * messenger under its own namespace and has the root messenger delegate the listed actions and one
 * event to it. The other builds the controller from such a messenger and the persisted slice. The
 * exported descriptor pairs the two, so init expects as controllerMessenger the type that
 * getMessenger returns.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { MoxelInterfaceController, type MoxelInterfaceControllerMessenger } from '@nembra/moxel-interface-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const moxelInterfaceController: MessengerClient<MoxelInterfaceController, MoxelInterfaceControllerMessenger> = {
  getMessenger: getMoxelInterfaceControllerMessenger,
  init: moxelInterfaceControllerInit,
};

export function getMoxelInterfaceControllerMessenger(parent: RootMessenger): MoxelInterfaceControllerMessenger {
  const messenger: MoxelInterfaceControllerMessenger = new Messenger({
    namespace: 'MoxelInterfaceController',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'PhishingController:testOrigin',
      'ApprovalController:hasRequest',
      'ApprovalController:acceptRequest',
      'MoxelController:getMoxel',
      'MultichainAssetsController:getState',
      'AccountsController:getSelectedMultichainAccount',
      'AccountsController:getAccountByAddress',
      'AccountsController:listMultichainAccounts',
      'PermissionController:hasPermission',
    ],
    events: ['NotificationServicesController:notificationsListUpdated'],
  });
  return messenger;
}

export function moxelInterfaceControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<MoxelInterfaceControllerMessenger>) {
  // The slice goes to the constructor as it was stored. If there is none, undefined is passed and
  // no default is filled in here.
  const state = persistedState.MoxelInterfaceController;
  return { controller: new MoxelInterfaceController({ messenger: controllerMessenger, state }) };
}
