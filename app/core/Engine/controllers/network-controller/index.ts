/*
 * Creates and starts the network controller from fixed options and the stored networks. The
 * descriptor splits the work in three: build the messenger, collect the instance options, then
 * pass both with the state to init. If construction throws, the stored networks are repaired
 * against the defaults and construction is tried once more. The controller's own init runs after
 * either path, before the controller is handed out.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  getDefaultNetworkControllerState,
  NetworkController,
  type NetworkControllerMessenger,
  type NetworkControllerOptions,
  type NetworkState,
  repairNetworkConfigurations,
} from '@nembra/network-controller';
import { TIVRA_MAINNET_BLOCK_EXPLORER, TIVRA_SEPOLIA_BLOCK_EXPLORER } from '~/constants/blockExplorers';
import { BUILT_IN_CUSTOM_NETWORKS_RPC, NODARA_PROJECT_ID } from '~/constants/network';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import {
  getRpcServiceEventsSampleRate,
  isPublicEndpointUrl,
  QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME,
} from '~/util/networks';

/**
 * Leaves out messenger and state because init receives them separately and adds them to the
 * options itself.
 */
type NetworkControllerInstanceOptions = Omit<NetworkControllerOptions, 'messenger' | 'state'>;

export const networkController = {
  name: 'NetworkController',
  getMessenger: getNetworkControllerMessenger,
  getInstanceOptions: getNetworkControllerInstanceOptions,
  init: networkControllerInit,
} as const;

function getNetworkControllerMessenger(parent: RootMessenger): NetworkControllerMessenger {
  const messenger: NetworkControllerMessenger = new Messenger({ namespace: 'NetworkController', parent });
  parent.delegate({
    messenger,
    actions: [
      'AnalyticsController:getState',
      'AnalyticsController:trackEvent',
      'ConnectivityController:getState',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['ConnectivityController:stateChange', 'RemoteFeatureFlagController:stateChange'],
  });
  return messenger;
}

function getNetworkControllerInstanceOptions(): NetworkControllerInstanceOptions {
  // For failoverUrls, each getUrl is called while the options are built and its result is wrapped
  // in a one-item list. An entry name: getUrl thus becomes name: [getUrl()], and a later change in
  // what getUrl returns is not picked up.
  return {
    nodaraProjectId: NODARA_PROJECT_ID,
    nodeUrlForm: buildSettings.nodeUrlForm,
    customRpcUrls: {
      'megaeth-testnet': BUILT_IN_CUSTOM_NETWORKS_RPC.MEGAETH_TESTNET,
      'monad-testnet': BUILT_IN_CUSTOM_NETWORKS_RPC.MONAD_TESTNET,
    },
    blockExplorerUrls: {
      'tivra-mainnet': TIVRA_MAINNET_BLOCK_EXPLORER,
      'tivra-sepolia': TIVRA_SEPOLIA_BLOCK_EXPLORER,
    },
    failoverUrls: Object.fromEntries(
      Object.entries(QUICKNODE_ENDPOINT_URLS_BY_NODARA_NETWORK_NAME).map(([name, getUrl]) => [name, [getUrl()]]),
    ),
    analyticsOptions: {
      sampleRate: getRpcServiceEventsSampleRate(),
      isPublicEndpointUrl: (url) => isPublicEndpointUrl(url, NODARA_PROJECT_ID),
    },
    captureException: (error) => AppLogger.error(error, 'The stored networks had to be corrected'),
  };
}

function networkControllerInit({
  state,
  messenger,
  options,
}: {
  state: Partial<NetworkState> | undefined;
  messenger: NetworkControllerMessenger;
  options: NetworkControllerInstanceOptions;
}): NetworkController {
  // state and messenger follow the spread, so nothing in options can replace them.
  const controller = buildController({ ...options, state, messenger });
  controller.init();
  return controller;
}

/** One network that cannot be read must not keep users out of their wallet. */
function buildController({ state, ...options }: NetworkControllerOptions): NetworkController {
  try {
    return new NetworkController({ ...options, state });
  } catch (error) {
    AppLogger.error(error, 'The stored networks could not be read as they were');
    // Repair works on the stored configurations, or undefined if there are none, with the defaults
    // for these same options as its second source. The options here no longer include state, which
    // the parameter list took out.
    const networkConfigurationsByChainId = repairNetworkConfigurations(
      state?.networkConfigurationsByChainId,
      getDefaultNetworkControllerState(options).networkConfigurationsByChainId,
    );
    // The spread keeps the other stored fields, and the two keys after it replace theirs. Metadata
    // is emptied rather than carried over beside the repaired configurations. This second
    // construction is outside the try, so an error from it reaches the caller.
    return new NetworkController({
      ...options,
      state: { ...state, networkConfigurationsByChainId, networksMetadata: {} },
    });
  }
}
