/*
 * Builds the MoneyAccountController and keeps its accounts in line with the remote feature flag.
 * The controller's own messenger reaches the keyring, while a second messenger for init watches
 * the flags and the lock state. Each flag change either clears the accounts, creates them or
 * leaves them alone. The clients of the data and upgrade modules are exported again from here.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import { MoneyAccountController, type MoneyAccountControllerMessenger } from '@nembra/money-account-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import { AppLogger } from '~/util/logger';
import { isMoneyAccountEnabled } from '~/util/money';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

/**
 * Kept apart from the controller's messenger, so the controller itself gains no access to the
 * feature flags.
 */
type MoneyAccountControllerInitMessenger = Messenger<
  'MoneyAccountControllerInit',
  RemoteFeatureFlagControllerActions | KeyringControllerActions,
  RemoteFeatureFlagControllerEvents
>;

export { moneyAccountApiDataService, moneyAccountBalanceService } from './data';
export { kravoApiService, moneyAccountUpgradeController } from './upgrade';

export const moneyAccountController: MessengerClient<
  MoneyAccountController,
  MoneyAccountControllerMessenger,
  MoneyAccountControllerInitMessenger
> = {
  getMessenger: getMoneyAccountControllerMessenger,
  getInitMessenger: getMoneyAccountControllerInitMessenger,
  init: moneyAccountControllerInit,
};

export function getMoneyAccountControllerMessenger(parent: RootMessenger): MoneyAccountControllerMessenger {
  const messenger: MoneyAccountControllerMessenger = new Messenger({ namespace: 'MoneyAccountController', parent });
  parent.delegate({
    messenger,
    actions: ['KeyringController:getState', 'KeyringController:addNewKeyring', 'KeyringController:withKeyring'],
  });
  return messenger;
}

export function getMoneyAccountControllerInitMessenger(parent: RootMessenger): MoneyAccountControllerInitMessenger {
  const messenger: MoneyAccountControllerInitMessenger = new Messenger({
    namespace: 'MoneyAccountControllerInit',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['RemoteFeatureFlagController:getState', 'KeyringController:getState'],
    events: ['RemoteFeatureFlagController:stateChange'],
  });
  return messenger;
}

export function moneyAccountControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<MoneyAccountControllerMessenger, MoneyAccountControllerInitMessenger>) {
  const controller = new MoneyAccountController({
    messenger: controllerMessenger,
    state: persistedState.MoneyAccountController,
  });
  // A locked wallet cannot create accounts; the next unlock does.
  initMessenger.subscribe('RemoteFeatureFlagController:stateChange', async ({ remoteFeatureFlags }) => {
    // Nothing awaits this async handler, so errors are caught and logged here to keep them from
    // becoming unhandled rejections.
    try {
      // Read before anything is cleared. Flag off with accounts: they are cleared and the handler
      // stops. Flag off without accounts, or on with accounts: nothing to do. Flag on without
      // accounts: init runs, provided the wallet is unlocked.
      const hasAccounts = Object.keys(controller.state.moneyAccounts).length > 0;
      const isEnabled = isMoneyAccountEnabled(remoteFeatureFlags);
      if (!isEnabled && hasAccounts) controller.clearState();
      // Flag changes can come often, and this return keeps a change to some other flag from
      // running init again for existing accounts.
      if (!isEnabled || hasAccounts) return;
      if (initMessenger.call('KeyringController:getState').isUnlocked) await controller.init();
    } catch (error) {
      AppLogger.error(error, 'MoneyAccountController: error handling RemoteFeatureFlagController state change');
    }
  });
  return { controller };
}
