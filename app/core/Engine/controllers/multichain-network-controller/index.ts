/*
 * Connects the multichain network controller to the engine through a namespaced messenger, its
 * persisted slice and a network service. The messenger lets it read and switch the active network,
 * list multichain accounts, and hear when accounts are added, removed or selected. Init adds no
 * default state: a missing slice reaches the constructor as undefined.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  MultichainNetworkController,
  type MultichainNetworkControllerMessenger,
  MultichainNetworkService,
} from '@nembra/multichain-network-controller';
import { apiClient } from '~/core/apiClient';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const multichainNetworkController: MessengerClient<
  MultichainNetworkController,
  MultichainNetworkControllerMessenger
> = {
  getMessenger: getMultichainNetworkControllerMessenger,
  init: multichainNetworkControllerInit,
};

export function getMultichainNetworkControllerMessenger(parent: RootMessenger): MultichainNetworkControllerMessenger {
  const messenger: MultichainNetworkControllerMessenger = new Messenger({
    namespace: 'MultichainNetworkController',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:setActiveNetwork',
      'NetworkController:getState',
      'AccountsController:listMultichainAccounts',
    ],
    events: [
      'AccountsController:accountsAdded',
      'AccountsController:accountsRemoved',
      'AccountsController:selectedAccountChange',
    ],
  });
  return messenger;
}

export function multichainNetworkControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<MultichainNetworkControllerMessenger>) {
  const state = persistedState.MultichainNetworkController;
  // This instance belongs to the controller alone. The multichain account service creates its own,
  // and the two have the imported apiClient in common, so a change to that client affects both.
  const networkService = new MultichainNetworkService({ apiClient });
  return { controller: new MultichainNetworkController({ messenger: controllerMessenger, state, networkService }) };
}
