/*
 * Builds the GasFeeController and tells it where fee estimates come from and when the gas API may
 * be used. The options come from a function of their own that receives the network state as a
 * callback, so the compatibility check judges the network selected at that moment. The init
 * function adds the messenger and passes no persisted state.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  GasFeeController,
  type GasFeeControllerMessenger,
  type GasFeeControllerOptions,
} from '@nembra/gas-fee-controller';
import type { NetworkState } from '@nembra/network-controller';
import { CHAIN_IDS } from '@nembra/primitives';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const gasFeeController: MessengerClient<GasFeeController, GasFeeControllerMessenger> = {
  getMessenger: getGasFeeControllerMessenger,
  init: gasFeeControllerInit,
};

export function getGasFeeControllerMessenger(parent: RootMessenger): GasFeeControllerMessenger {
  const messenger: GasFeeControllerMessenger = new Messenger({ namespace: 'GasFeeController', parent });
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getNetworkConfigurationByNetworkClientId',
      'NetworkController:getState',
    ],
    events: ['NetworkController:networkDidChange'],
  });
  return messenger;
}

export function gasFeeControllerInit({
  controllerMessenger: messenger,
  getMessengerClient,
}: InitRequest<GasFeeControllerMessenger>) {
  // The client is looked up at each call, so the options work with current state and not with a
  // snapshot taken at start-up.
  const getNetworkState = () => getMessengerClient('NetworkController').state;
  return { controller: new GasFeeController({ messenger, ...getGasFeeControllerInstanceOptions(getNetworkState) }) };
}

// The networks whose legacy gas prices the gas API supports.
const CHAINS_WITH_LEGACY_PRICES: readonly string[] = [CHAIN_IDS.MAINNET, CHAIN_IDS.BSC, CHAIN_IDS.POLYGON];

export function getGasFeeControllerInstanceOptions(
  getNetworkState: () => NetworkState,
): Omit<GasFeeControllerOptions, 'messenger' | 'state'> {
  return {
    clientId: buildSettings.swapsClientId,
    EIP1559APIEndpoint: `${buildSettings.gasUrl}/networks/<chain_id>/suggestedGasFees`,
    legacyAPIEndpoint: `${buildSettings.gasUrl}/networks/<chain_id>/gasPrices`,
    // Because the function is async, the throw reaches the caller as a rejected promise, just like
    // a failed request, and nothing is sent.
    fetchFunction: async (url, init) => {
      // Without the gas API, the fees come from the network's node.
      if (!selectBasicFunctionalityEnabled(ReduxService.store.getState())) {
        throw new Error('The gas API is switched off');
      }
      return fetch(url, init);
    },
    // Looks for the selected client among the RPC endpoints of the three listed chains. If the
    // selected id belongs to an endpoint of BSC, the result is true; if it belongs to a chain
    // outside the list, it is false. A listed chain that the user has not configured gives
    // undefined and counts as no match.
    getCurrentNetworkLegacyGasAPICompatibility: () => {
      const { networkConfigurationsByChainId, selectedNetworkClientId } = getNetworkState();
      return CHAINS_WITH_LEGACY_PRICES.some((chainId) =>
        networkConfigurationsByChainId[chainId as `0x${string}`]?.rpcEndpoints.some(
          ({ networkClientId }) => networkClientId === selectedNetworkClientId,
        ),
      );
    },
  };
}
