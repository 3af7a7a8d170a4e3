import type { AccountsControllerActions } from '@nembra/accounts-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { PreferencesControllerActions } from '@nembra/preferences-controller';
import type { TransactionControllerMessenger } from '@nembra/transaction-controller';

export function getTransactionControllerMessenger(parent: RootMessenger): TransactionControllerMessenger {
  const messenger: TransactionControllerMessenger = new Messenger({ namespace: 'TransactionController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AccountsController:getState',
      'ApprovalController:addRequest',
      'GasFeeController:fetchGasFeeEstimates',
      'KeyringController:getState',
      'KeyringController:signEip7702Authorization',
      'KeyringController:signTransaction',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkClientRegistry',
      'NetworkController:getState',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['AccountActivityService:transactionUpdated', 'NetworkController:stateChange'],
  });
  return messenger;
}

/** For what the app supplies to the controller. */
export type TransactionControllerInitMessenger = Messenger<
  'TransactionControllerInit',
  AccountsControllerActions | PreferencesControllerActions
>;

export function getTransactionControllerInitMessenger(parent: RootMessenger): TransactionControllerInitMessenger {
  const messenger: TransactionControllerInitMessenger = new Messenger({
    namespace: 'TransactionControllerInit',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['AccountsController:getSelectedAccount', 'PreferencesController:getState'],
  });
  return messenger;
}
