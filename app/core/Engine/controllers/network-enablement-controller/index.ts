/*
 * Creates the network enablement controller from its stored state, then brings it up to date in
 * the background. The caller gets the controller at once, possibly before the update has finished.
 * The messenger gives it the state of both network controllers, plus events for networks added,
 * removed or changed and for submitted transactions.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS } from '@nembra/multichain-network-controller';
import {
  NetworkEnablementController,
  type NetworkEnablementControllerMessenger,
} from '@nembra/network-enablement-controller';
import { AppLogger } from '~/util/logger';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const networkEnablementController: MessengerClient<
  NetworkEnablementController,
  NetworkEnablementControllerMessenger
> = {
  getMessenger: getNetworkEnablementControllerMessenger,
  init: networkEnablementControllerInit,
};

export function getNetworkEnablementControllerMessenger(parent: RootMessenger): NetworkEnablementControllerMessenger {
  const messenger: NetworkEnablementControllerMessenger = new Messenger({
    namespace: 'NetworkEnablementController',
    parent,
  });
  parent.delegate({
    messenger,
    actions: ['NetworkController:getState', 'MultichainNetworkController:getState'],
    events: [
      'NetworkController:networkAdded',
      'NetworkController:networkRemoved',
      'NetworkController:stateChange',
      'TransactionController:transactionSubmitted',
    ],
  });
  return messenger;
}

export function networkEnablementControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<NetworkEnablementControllerMessenger>) {
  const state = persistedState.NetworkEnablementController;
  const controller = new NetworkEnablementController({ messenger: controllerMessenger, state });
  // Deliberately not awaited, so init stays synchronous. The catch is needed because nobody else
  // holds this promise: without it a failure would be an unhandled rejection. A failure is logged
  // and the controller stays in use.
  catchUp(controller).catch((error) => AppLogger.error(error, 'The enabled networks could not be brought up to date'));
  return { controller };
}

async function catchUp(controller: NetworkEnablementController): Promise<void> {
  // The identifiers are set up after init has completed. If init rejects, the next step is skipped
  // and the error goes to the catch in the caller.
  await controller.init();
  await controller.initNativeAssetIdentifiers(Object.values(AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS));
}
