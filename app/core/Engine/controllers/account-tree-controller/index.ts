/*
 * Creates the controller of the account tree and connects it to accounts, keyrings, user storage
 * and analytics. Two messengers are made from the same root: one belongs to the controller itself,
 * the other serves only the setup code. Init restores the persisted tree and passes backup and
 * sync events on to analytics through the second messenger.
 */
import { AccountTreeController, type AccountTreeControllerMessenger } from '@nembra/account-tree-controller';
import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { KestlyticsEvents } from '~/core/Analytics';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { buildAndTrackEvent } from '../../utils/trackEvent';

/**
 * Kept apart from the controller's own messenger, so the right to track events is not given to the
 * controller.
 */
type AccountTreeControllerInitMessenger = Messenger<'AccountTreeControllerInit', AnalyticsControllerActions>;

export const accountTreeController: MessengerClient<
  AccountTreeController,
  AccountTreeControllerMessenger,
  AccountTreeControllerInitMessenger
> = {
  getMessenger: getAccountTreeControllerMessenger,
  getInitMessenger: getAccountTreeControllerInitMessenger,
  init: accountTreeControllerInit,
};

export function getAccountTreeControllerMessenger(parent: RootMessenger): AccountTreeControllerMessenger {
  const messenger: AccountTreeControllerMessenger = new Messenger({ namespace: 'AccountTreeController', parent });
  // The storage actions serve reading and writing the user's synced data, singly and in batches;
  // the events tell of accounts that were added, removed or selected, and of wallet status
  // changes.
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:listMultichainAccounts',
      'AccountsController:getAccount',
      'AccountsController:getSelectedMultichainAccount',
      'AccountsController:setSelectedAccount',
      'AuthenticationController:getSessionProfile',
      'KeyringController:getState',
      'MultichainAccountService:createMultichainAccountGroups',
      'UserStorageController:getState',
      'UserStorageController:performGetStorage',
      'UserStorageController:performGetStorageAllFeatureEntries',
      'UserStorageController:performSetStorage',
      'UserStorageController:performBatchSetStorage',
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

export function getAccountTreeControllerInitMessenger(parent: RootMessenger): AccountTreeControllerInitMessenger {
  const messenger: AccountTreeControllerInitMessenger = new Messenger({
    namespace: 'AccountTreeControllerInit',
    parent,
  });
  // Tracking is the sole action delegated, since the callback in init needs nothing else.
  parent.delegate({ messenger, actions: ['AnalyticsController:trackEvent'] });
  return messenger;
}

export function accountTreeControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<AccountTreeControllerMessenger, AccountTreeControllerInitMessenger>) {
  // Without persisted state, as on a first start, the controller receives an empty object and not
  // undefined.
  const controller = new AccountTreeController({
    messenger: controllerMessenger,
    state: persistedState.AccountTreeController ?? {},
    config: {
      trace,
      backupAndSync: {
        // Runs later, whenever the controller reports such an event, and so holds on to
        // initMessenger beyond init.
        onBackupAndSyncEvent: (event) =>
          buildAndTrackEvent(initMessenger, KestlyticsEvents.PROFILE_ACTIVITY_UPDATED, event),
      },
    },
  });
  return { controller };
}
