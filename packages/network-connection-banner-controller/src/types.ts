import type { ClientControllerEvents } from '@nembra/client-controller';
import type { ConnectivityControllerActions, ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type {
  NetworkEnablementControllerActions,
  NetworkEnablementControllerEvents,
} from '@nembra/network-enablement-controller';
import type { Hex } from '@nembra/primitives';

/** `degraded`: the network is slow to answer. `unavailable`: it cannot be reached. */
export type NetworkConnectionBannerStatus = 'available' | 'degraded' | 'unavailable';

export type FailedNetwork = {
  chainId: Hex;
  /** The id of the default endpoint, to which the URL and `isNodaraEndpoint` belong too. */
  networkClientId: string;
  name: string;
  rpcUrl: string;
  isNodaraEndpoint: boolean;
  /** The node provider's endpoint that could replace the user's own. */
  switchableNodaraNetworkClientId: string | null;
};

export type NetworkConnectionBannerControllerState = {
  networkConnectionBannerStatus: NetworkConnectionBannerStatus;
  networkConnectionBannerNetwork: FailedNetwork | null;
};

export type NetworkConnectionBannerControllerMethods = {
  /** Makes the node provider's endpoint the chain's default. Throws for a chain without one. */
  switchToDefaultNodaraRpcEndpoint(chainId: Hex): Promise<void>;
};

export type NetworkConnectionBannerControllerActions =
  | ControllerGetStateAction<'NetworkConnectionBannerController', NetworkConnectionBannerControllerState>
  | ActionsOf<'NetworkConnectionBannerController', NetworkConnectionBannerControllerMethods>;

export type NetworkConnectionBannerControllerEvents = ControllerStateChangeEvent<
  'NetworkConnectionBannerController',
  NetworkConnectionBannerControllerState
>;

export type NetworkConnectionBannerControllerMessenger = Messenger<
  'NetworkConnectionBannerController',
  | NetworkConnectionBannerControllerActions
  | ConnectivityControllerActions
  | NetworkControllerActions
  | NetworkEnablementControllerActions,
  | NetworkConnectionBannerControllerEvents
  | ClientControllerEvents
  | ConnectivityControllerEvents
  | KeyringControllerEvents
  | NetworkControllerEvents
  | NetworkEnablementControllerEvents
>;
