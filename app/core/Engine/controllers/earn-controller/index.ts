/*
 * Builds the EarnController from the transaction and keyring clients, the build settings and a
 * messenger limited to network, account and transaction topics. Whether outside services may be
 * used is answered by a callback that is evaluated anew at each call, so a lock or a change of the
 * basic functionality setting counts without a rebuild. Start-up runs in the background: init
 * hands the controller back without waiting for it.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { EarnController, type EarnControllerMessenger } from '@nembra/earn-controller';
import { lendingPools } from '~/constants/earn';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const earnController: MessengerClient<EarnController, EarnControllerMessenger> = {
  getMessenger: getEarnControllerMessenger,
  init: earnControllerInit,
};

export function getEarnControllerMessenger(parent: RootMessenger): EarnControllerMessenger {
  const messenger: EarnControllerMessenger = new Messenger({ namespace: 'EarnController', parent });
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:getState',
      'NetworkController:getNetworkClientById',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
    ],
    events: [
      'AccountTreeController:stateChange',
      'AccountTreeController:selectedAccountGroupChange',
      'TransactionController:transactionConfirmed',
      'NetworkController:networkDidChange',
    ],
  });
  return messenger;
}

export function earnControllerInit({
  controllerMessenger,
  getMessengerClient,
  getState,
}: InitRequest<EarnControllerMessenger>) {
  const transactions = getMessengerClient('TransactionController');
  const keys = getMessengerClient('KeyringController');
  // Shared by the controller, for errors it meets later, and by the failed start below.
  const reportError = (error: unknown, message: string) => AppLogger.error(error, message);
  const controller = new EarnController({
    messenger: controllerMessenger,
    addTransactionFn: transactions.addTransaction.bind(transactions),
    apiUrl: buildSettings.stakingUrl,
    lendingPools,
    // A start with a locked wallet makes no requests. The first unlock selects an account, which triggers them.
    allowExternalServices: () => keys.isUnlocked() && selectBasicFunctionalityEnabled(getState()),
    reportError,
  });
  // Nothing awaits this promise, so without the catch a failed start would surface as an unhandled
  // rejection.
  controller.init().catch((error) => reportError(error, 'Earn could not be started'));
  return { controller };
}
