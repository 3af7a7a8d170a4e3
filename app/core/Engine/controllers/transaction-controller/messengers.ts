import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { TransactionControllerMessenger } from '@nembra/transaction-controller';
import type { PublishHooksMessenger } from '~/core/RelayedPayments';

export function getTransactionControllerMessenger(parent: RootMessenger): TransactionControllerMessenger {
  const messenger: TransactionControllerMessenger = new Messenger({ namespace: 'TransactionController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AccountsController:getState',
      'ApprovalController:addRequest',
      'ApprovalController:rejectRequest',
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

export function getTransactionControllerInitMessenger(parent: RootMessenger): PublishHooksMessenger {
  const messenger: PublishHooksMessenger = new Messenger({ namespace: 'TransactionControllerInit', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getAccountByAddress',
      'AccountsController:getSelectedAccount',
      'ApprovalController:addRequest',
      'ApprovalController:getState',
      'ApprovalController:hasRequest',
      'ApprovalController:rejectRequest',
      'DelegationController:signDelegation',
      'KeyringController:getKeyringForAccount',
      'KeyringController:signEip7702Authorization',
      'NetworkController:getNetworkClientById',
      'PredictController:beforePublish',
      'PredictController:beforeSign',
      'PredictController:publish',
      'PredictController:resume',
      'PreferencesController:getState',
      'SmartTransactionsController:fetchLiveness',
      'SmartTransactionsController:getFees',
      'SmartTransactionsController:getState',
      'SmartTransactionsController:setStatusRefreshInterval',
      'SmartTransactionsController:submitSignedTransactions',
      'TransactionController:addTransactionBatch',
      'TransactionController:approveTransactionsWithSameNonce',
      'TransactionController:getNonceLock',
      'TransactionController:getState',
      'TransactionController:getTransactions',
      'TransactionController:isAtomicBatchSupported',
      'TransactionController:noteRelaySubmission',
      'TransactionPayController:executePayment',
      'TransactionPayController:getState',
      'TransactionPayController:resumePayment',
    ],
    events: ['ApprovalController:stateChange'],
  });
  return messenger;
}
