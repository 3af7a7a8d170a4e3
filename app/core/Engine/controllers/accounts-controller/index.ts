/*
 * Describes how to build the accounts controller: a messenger under its own namespace, then an
 * instance made from that messenger and optional earlier state.
 */
import {
  AccountsController,
  type AccountsControllerMessenger,
  type AccountsControllerState,
} from '@nembra/accounts-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';

export function getAccountsControllerMessenger(parent: RootMessenger): AccountsControllerMessenger {
  const messenger: AccountsControllerMessenger = new Messenger({ namespace: 'AccountsController', parent });
  // Keyring state is both read by action and followed by event. The Moxel events bring changed
  // assets, balances and transactions, and the network event reports a switch of network.
  parent.delegate({
    messenger,
    actions: ['KeyringController:getState', 'KeyringController:getKeyringsByType'],
    events: [
      'KeyringController:stateChange',
      'MoxelAccountService:accountAssetListUpdated',
      'MoxelAccountService:accountBalancesUpdated',
      'MoxelAccountService:accountTransactionsUpdated',
      'MultichainNetworkController:networkDidChange',
    ],
  });
  return messenger;
}

export const accountsController = {
  name: 'AccountsController',
  getMessenger: getAccountsControllerMessenger,
  init: (request: { state?: AccountsControllerState; messenger: AccountsControllerMessenger }) =>
    new AccountsController(request),
} as const;
