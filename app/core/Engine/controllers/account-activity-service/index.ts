/*
 * Builds the account activity service and the messenger through which it reaches the rest of the
 * engine. The messenger is made first, as a child of the root, and is then handed to the init
 * function, which adds tracing and returns the service as the controller. The service follows the
 * selected account group, the socket connection and the feature flags through the events delegated
 * here.
 */
import { AccountActivityService, type AccountActivityServiceMessenger } from '@nembra/backend-streams';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { AppLogger } from '~/util/logger';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const accountActivityService: MessengerClient<AccountActivityService, AccountActivityServiceMessenger> = {
  getMessenger: getAccountActivityServiceMessenger,
  init: accountActivityServiceInit,
};

export function getAccountActivityServiceMessenger(parent: RootMessenger): AccountActivityServiceMessenger {
  const messenger: AccountActivityServiceMessenger = new Messenger({ namespace: 'AccountActivityService', parent });
  // Delegation is an explicit list: an action or event of another namespace that the service
  // starts to use has to be added here as well.
  parent.delegate({
    messenger,
    actions: [
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'BackendWebSocketService:forceReconnection',
      'BackendWebSocketService:subscribe',
      'RemoteFeatureFlagController:getState',
    ],
    events: [
      'AccountTreeController:selectedAccountGroupChange',
      'BackendWebSocketService:connectionStateChanged',
      'RemoteFeatureFlagController:stateChange',
    ],
  });
  return messenger;
}

export function accountActivityServiceInit({ controllerMessenger }: InitRequest<AccountActivityServiceMessenger>) {
  AppLogger.log('Initializing AccountActivityService');
  const controller = new AccountActivityService({ messenger: controllerMessenger, traceFn: trace });
  AppLogger.log('AccountActivityService initialized');
  return { controller };
}
