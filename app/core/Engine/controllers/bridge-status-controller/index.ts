import { BridgeStatusController, type BridgeStatusControllerMessenger } from '@nembra/bridge-status-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { isValidSwapsContractAddress } from '~/constants/swaps';
import { getSimulationConfig } from '~/core/Simulation';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { flushPersistence } from '~/store/persistence';
import { trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

export const bridgeStatusController: MessengerClient<BridgeStatusController, BridgeStatusControllerMessenger> = {
  getMessenger: getBridgeStatusControllerMessenger,
  init: bridgeStatusControllerInit,
};

export function getBridgeStatusControllerMessenger(parent: RootMessenger): BridgeStatusControllerMessenger {
  const messenger: BridgeStatusControllerMessenger = new Messenger({ namespace: 'BridgeStatusController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getAccountByAddress',
      'NetworkController:getNetworkClientById',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getState',
      'KeyringController:signTypedMessage',
      'BridgeController:getState',
      'BridgeController:stopPollingForQuotes',
      'BridgeController:trackUnifiedSwapBridgeEvent',
      'MoxelController:handleRequest',
      'MultichainTransactionsController:getState',
      'TransactionController:getState',
      'TransactionController:addTransaction',
      'TransactionController:addTransactionBatch',
      'TransactionController:updateTransaction',
      'TransactionController:estimateGasFee',
      'TransactionController:isAtomicBatchSupported',
      'AuthenticationController:getBearerToken',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['TransactionController:transactionStatusUpdated'],
  });
  return messenger;
}

export function bridgeStatusControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<BridgeStatusControllerMessenger>) {
  const controller = new BridgeStatusController({
    messenger: controllerMessenger,
    state: persistedState.BridgeStatusController,
    clientId: buildSettings.swapsClientId,
    clientVersion: appInfo.version,
    fetch: fetchWhereAllowed,
    bridgeApiBaseUrl: buildSettings.bridgeUrl,
    getSimulationConfig: (...request) => getSimulationConfig(...request),
    isAllowedContract: isValidSwapsContractAddress,
    flush: () => flushPersistence('BridgeStatusController'),
    trace,
  });
  return { controller };
}
