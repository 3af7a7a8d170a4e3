import { ClientController, type ClientControllerMessenger } from '@nembra/client-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const clientController: MessengerClient<ClientController, ClientControllerMessenger> = {
  getMessenger: getClientControllerMessenger,
  init: clientControllerInit,
};

export function getClientControllerMessenger(parent: RootMessenger): ClientControllerMessenger {
  return new Messenger({ namespace: 'ClientController', parent });
}

export function clientControllerInit({ controllerMessenger, persistedState }: InitRequest<ClientControllerMessenger>) {
  const state = persistedState.ClientController;
  return { controller: new ClientController({ messenger: controllerMessenger, state }) };
}
