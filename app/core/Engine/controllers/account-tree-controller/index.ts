import { AccountTreeController, type AccountTreeControllerMessenger } from '@nembra/account-tree-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const accountTreeController: MessengerClient<AccountTreeController, AccountTreeControllerMessenger> = {
  getMessenger: getAccountTreeControllerMessenger,
  init: accountTreeControllerInit,
};

export function getAccountTreeControllerMessenger(parent: RootMessenger): AccountTreeControllerMessenger {
  const messenger: AccountTreeControllerMessenger = new Messenger({ namespace: 'AccountTreeController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:listMultichainAccounts',
      'AccountsController:getAccount',
      'AccountsController:getSelectedMultichainAccount',
      'AccountsController:setSelectedAccount',
      'KeyringController:getState',
    ],
    events: [
      'AccountsController:accountsAdded',
      'AccountsController:accountsRemoved',
      'AccountsController:selectedAccountChange',
      'MultichainAccountService:walletStatusChange',
    ],
  });
  return messenger;
}

export function accountTreeControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<AccountTreeControllerMessenger>) {
  const state = persistedState.AccountTreeController ?? {};
  return { controller: new AccountTreeController({ messenger: controllerMessenger, state }) };
}
