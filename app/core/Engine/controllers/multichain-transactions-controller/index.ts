/*
 * Sets up the multichain transactions controller with its messenger and stored state. The
 * delegated events tell it of accounts added or removed and of updated transactions, while the
 * actions let it list accounts, read keyring state and send requests to moxels. Init is
 * synchronous and starts no fetch itself.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  MultichainTransactionsController,
  type MultichainTransactionsControllerMessenger,
} from '@nembra/multichain-transactions-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const multichainTransactionsController: MessengerClient<
  MultichainTransactionsController,
  MultichainTransactionsControllerMessenger
> = {
  getMessenger: getMultichainTransactionsControllerMessenger,
  init: multichainTransactionsControllerInit,
};

export function getMultichainTransactionsControllerMessenger(
  parent: RootMessenger,
): MultichainTransactionsControllerMessenger {
  const messenger: MultichainTransactionsControllerMessenger = new Messenger({
    namespace: 'MultichainTransactionsController',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:listMultichainAccounts',
      'KeyringController:getState',
      'MoxelController:handleRequest',
    ],
    events: [
      'AccountsController:accountAdded',
      'AccountsController:accountRemoved',
      'AccountsController:accountTransactionsUpdated',
    ],
  });
  return messenger;
}

export function multichainTransactionsControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<MultichainTransactionsControllerMessenger>) {
  // The stored slice is passed without a fallback, so on a first run the constructor gets
  // undefined as its state. The result names no state keys, unlike the services that return null
  // for them.
  const controller = new MultichainTransactionsController({
    messenger: controllerMessenger,
    state: persistedState.MultichainTransactionsController,
  });
  return { controller };
}
