import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  PredictController,
  type PredictControllerMessenger,
  PredictNextController,
  type PredictNextControllerMessenger,
} from '@nembra/predict-controller';
import { createPredictPlatform, withPredictNextTrace } from '~/core/Predict';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const predictController: MessengerClient<PredictController, PredictControllerMessenger> = {
  getMessenger: getPredictControllerMessenger,
  init: predictControllerInit,
};

/** Reads the markets of the second venue. */
export const predictMarketDataService: MessengerClient<PredictNextController, PredictNextControllerMessenger> = {
  getMessenger: getPredictNextControllerMessenger,
  init: predictNextControllerInit,
};

export function getPredictControllerMessenger(parent: RootMessenger): PredictControllerMessenger {
  const messenger: PredictControllerMessenger = new Messenger({ namespace: 'PredictController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AccountTreeController:getAccountsFromSelectedAccountGroup',
      'ApprovalController:rejectRequest',
      'NetworkController:getState',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getNetworkClientById',
      'TransactionController:addTransaction',
      'TransactionController:addTransactionBatch',
      'TransactionController:estimateGas',
      'TransactionController:getTransactions',
      'TransactionController:noteRelaySubmission',
      'KeyringController:getState',
      'KeyringController:signTypedMessage',
      'KeyringController:signPersonalMessage',
      'RemoteFeatureFlagController:getState',
    ],
    events: [
      'KeyringController:unlock',
      'TransactionController:transactionSubmitted',
      'TransactionController:transactionConfirmed',
      'TransactionController:transactionFailed',
      'TransactionController:transactionRejected',
      'TransactionController:transactionStatusUpdated',
      'TransactionController:unapprovedTransactionAdded',
      'RemoteFeatureFlagController:stateChange',
    ],
  });
  return messenger;
}

export function predictControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<PredictControllerMessenger>) {
  const controller = new PredictController({
    messenger: controllerMessenger,
    state: persistedState.PredictController,
    platform: createPredictPlatform(),
    flush: () => flushPersistence('PredictController'),
  });
  return { controller };
}

export function getPredictNextControllerMessenger(parent: RootMessenger): PredictNextControllerMessenger {
  return new Messenger({ namespace: 'PredictMarketDataService', parent });
}

export function predictNextControllerInit({ controllerMessenger }: InitRequest<PredictNextControllerMessenger>) {
  const controller = new PredictNextController({
    messenger: controllerMessenger,
    baseUrl: buildSettings.predictNextUrl,
    clientVersion: appInfo.version,
    withTrace: (...args) => withPredictNextTrace(...args),
  });
  controller.initialize().catch((error) => AppLogger.error(error, 'The second venue could not be started'));
  return { controller };
}
