/*
 * Sets up the network connection banner controller, which gets its view of the networks from the
 * messenger and a URL test from init. The delegated events cover network, enablement, connectivity
 * and client state as well as keyring lock and unlock. Its actions go beyond reading: it can also
 * look up, update and switch networks.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  NetworkConnectionBannerController,
  type NetworkConnectionBannerControllerMessenger,
} from '@nembra/network-connection-banner-controller';
import { NODARA_PROJECT_ID } from '~/constants/network';
import { getIsNodaraEndpoint } from '~/util/networks';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const networkConnectionBannerController: MessengerClient<
  NetworkConnectionBannerController,
  NetworkConnectionBannerControllerMessenger
> = {
  getMessenger: getNetworkConnectionBannerControllerMessenger,
  init: networkConnectionBannerControllerInit,
};

export function getNetworkConnectionBannerControllerMessenger(
  parent: RootMessenger,
): NetworkConnectionBannerControllerMessenger {
  const messenger: NetworkConnectionBannerControllerMessenger = new Messenger({
    namespace: 'NetworkConnectionBannerController',
    parent,
  });
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:getState',
      'NetworkController:getNetworkConfigurationByChainId',
      'NetworkController:lookupNetwork',
      'NetworkController:updateNetwork',
      'NetworkController:setActiveNetwork',
      'NetworkEnablementController:getState',
      'ConnectivityController:getState',
    ],
    events: [
      'NetworkController:stateChange',
      'NetworkEnablementController:stateChange',
      'ConnectivityController:stateChange',
      'ClientController:stateChange',
      'KeyringController:unlock',
      'KeyringController:lock',
    ],
  });
  return messenger;
}

export function networkConnectionBannerControllerInit({
  controllerMessenger,
}: InitRequest<NetworkConnectionBannerControllerMessenger>) {
  // Binds the project ID so that the controller can ask about a URL alone. The same ID goes to the
  // network controller as nodaraProjectId, which keeps both on one project.
  const isNodaraUrl = (url: string) => getIsNodaraEndpoint(url, NODARA_PROJECT_ID);
  // No persisted state is requested or passed, so nothing from an earlier session reaches the
  // controller through this init.
  return { controller: new NetworkConnectionBannerController({ messenger: controllerMessenger, isNodaraUrl }) };
}
