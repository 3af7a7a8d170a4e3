/*
 * Sets up the controller that tracks which network each site uses. Its messenger is limited to
 * looking up networks, checking permissions and hearing when either changes. Init restores the
 * persisted choices and gives the controller a fresh DomainProxyMap.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  getDefaultSelectedNetworkControllerState,
  SelectedNetworkController,
  type SelectedNetworkControllerMessenger,
} from '@nembra/selected-network-controller';
import { DomainProxyMap } from '~/util/networks';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const selectedNetworkController: MessengerClient<SelectedNetworkController, SelectedNetworkControllerMessenger> =
  {
    getMessenger: getSelectedNetworkControllerMessenger,
    init: selectedNetworkControllerInit,
  };

export function getSelectedNetworkControllerMessenger(parent: RootMessenger): SelectedNetworkControllerMessenger {
  const messenger: SelectedNetworkControllerMessenger = new Messenger({
    namespace: 'SelectedNetworkController',
    parent,
  });
  // The two state change events let the controller react when a network or a site's permissions
  // change, and the actions let it look up the details.
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:getNetworkClientById',
      'NetworkController:getState',
      'PermissionController:hasPermissions',
    ],
    events: ['NetworkController:stateChange', 'PermissionController:stateChange'],
  });
  return messenger;
}

export function selectedNetworkControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<SelectedNetworkControllerMessenger>) {
  // The default state applies only when nothing was persisted. The proxy map is created anew on
  // each init, so it is not part of the persisted state.
  return {
    controller: new SelectedNetworkController({
      messenger: controllerMessenger,
      state: persistedState.SelectedNetworkController ?? getDefaultSelectedNetworkControllerState(),
      domainProxyMap: new DomainProxyMap(),
    }),
  };
}
