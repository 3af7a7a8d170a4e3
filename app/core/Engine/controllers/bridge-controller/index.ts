import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { BridgeController, type BridgeControllerMessenger } from '@nembra/bridge-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { RemoteFeatureFlagControllerActions } from '@nembra/remote-feature-flag-controller';
import { getAllowedSwapsContracts } from '~/constants/swaps';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { streamFetch } from '~/platform/stream-fetch';
import type { AnalyticsProperties } from '~/util/analytics';
import { trace } from '~/util/trace';
import { EngineHolder } from '../../holder';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed, onlyWhereAllowed } from '../../utils/fetchWhereAllowed';
import { buildAndTrackEvent } from '../../utils/trackEvent';

type InitMessenger = Messenger<'BridgeControllerInit', AnalyticsControllerActions | RemoteFeatureFlagControllerActions>;

export const bridgeController: MessengerClient<BridgeController, BridgeControllerMessenger, InitMessenger> = {
  getMessenger: getBridgeControllerMessenger,
  getInitMessenger: getBridgeControllerInitMessenger,
  init: bridgeControllerInit,
};

export function getBridgeControllerMessenger(parent: RootMessenger): BridgeControllerMessenger {
  const messenger: BridgeControllerMessenger = new Messenger({ namespace: 'BridgeController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AccountsController:getAccountByAddress',
      'AccountsController:listMultichainAccounts',
      'MoxelController:handleRequest',
      'NetworkController:getNetworkClientById',
      'NetworkController:findNetworkClientIdByChainId',
      'RemoteFeatureFlagController:getState',
      'AuthenticationController:getBearerToken',
      'AssetsController:getExchangeRatesForBridge',
    ],
  });
  return messenger;
}

export function getBridgeControllerInitMessenger(parent: RootMessenger): InitMessenger {
  const messenger: InitMessenger = new Messenger({ namespace: 'BridgeControllerInit', parent });
  parent.delegate({
    messenger,
    actions: ['AnalyticsController:trackEvent', 'RemoteFeatureFlagController:getState'],
  });
  return messenger;
}

export function bridgeControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<BridgeControllerMessenger, InitMessenger>) {
  const controller = new BridgeController({
    messenger: controllerMessenger,
    state: persistedState.BridgeController,
    clientId: buildSettings.swapsClientId,
    clientVersion: appInfo.version,
    fetch: fetchWhereAllowed,
    fetchStream: onlyWhereAllowed((...args) => streamFetch(...args)),
    getLayer1GasFee: (request) => EngineHolder.context.TransactionController.getLayer1GasFee(request),
    bridgeApiBaseUrl: buildSettings.bridgeUrl,
    pricesApiBaseUrl: buildSettings.pricesUrl,
    getSpenders: (chainId) => getAllowedSwapsContracts()[chainId] ?? [],
    trackEvent: (name, properties) => buildAndTrackEvent(initMessenger, name, properties as AnalyticsProperties),
    trace,
  });
  return { controller };
}
