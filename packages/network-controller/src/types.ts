import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import type { ConnectivityControllerActions, ConnectivityControllerEvents } from '@nembra/connectivity-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { Hex, NetworkConfiguration, RpcEndpoint } from '@nembra/primitives';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type { EthQuery } from './client';

export type NetworkClientId = string;

export const NetworkStatus = {
  Available: 'available',
  Unknown: 'unknown',
  Unavailable: 'unavailable',
  /** The node provider refuses service where the user is. */
  Blocked: 'blocked',
} as const;
export type NetworkStatus = (typeof NetworkStatus)[keyof typeof NetworkStatus];

export type NetworkMetadata = {
  status: NetworkStatus;
  /** Which EIPs the network supports; an absent entry has not been determined yet. */
  EIPS: { [eip: number]: boolean };
};

export type NetworkState = {
  selectedNetworkClientId: NetworkClientId;
  networkConfigurationsByChainId: Record<Hex, NetworkConfiguration>;
  networksMetadata: Record<NetworkClientId, NetworkMetadata>;
};

export const NetworkClientType = { Nodara: 'nodara', Custom: 'custom' } as const;
export type NetworkClientType = (typeof NetworkClientType)[keyof typeof NetworkClientType];

export type NetworkClientConfiguration = { chainId: Hex; failoverRpcUrls?: string[] } & (
  | { type: typeof NetworkClientType.Nodara; network: string; nodaraProjectId: string }
  | { type: typeof NetworkClientType.Custom; rpcUrl: string }
);

/** forced: only the failover endpoints, where there are any. They ever serve the node provider's networks only. */
export type RpcFailoverMode = 'forced' | 'enabled' | 'disabled';

export type NodeRequest = { method: string; params?: unknown };

/** Sends requests to one chain. A failure carries the `code` of the JSON-RPC error. */
export type Provider = {
  request<Result = unknown>(request: NodeRequest): Promise<Result>;
};

/** Follows the newest block of one chain. */
export type BlockTracker = {
  /** The newest block number, asked for when none is known yet. */
  getLatestBlock(): Promise<Hex>;
  checkForLatestBlock(): Promise<Hex>;
  getCurrentBlock(): Hex | null;
  on(event: 'latest', listener: (blockNumber: Hex) => void): void;
  on(event: 'error', listener: (error: unknown) => void): void;
  removeListener(event: 'latest' | 'error', listener: (...args: never[]) => void): void;
  destroy(): Promise<void> | void;
};

export type NetworkClient = {
  configuration: NetworkClientConfiguration;
  provider: Provider;
  /** The same for the requests of pages, which reads newer blocks. */
  pageProvider: Provider;
  blockTracker: BlockTracker;
  destroy(): void;
};

/** Keep them: they follow every later switch. */
export type SelectedNetworkClient = { provider: EthQuery; blockTracker: BlockTracker };

export type AddNetworkFields = Omit<NetworkConfiguration, 'lastUpdatedAt' | 'rpcEndpoints'> & {
  rpcEndpoints: (Omit<RpcEndpoint, 'networkClientId'> & { networkClientId?: NetworkClientId })[];
};
export type UpdateNetworkFields = AddNetworkFields;

export type NetworkControllerMethods = {
  /** Makes the stored selection the current one. Without it there is no selected client. */
  init(): void;
  /** Fails for an id that no network has. */
  getNetworkClientById(networkClientId: NetworkClientId): NetworkClient;
  /** The client of the chain's default endpoint. Fails for an unknown chain. */
  findNetworkClientIdByChainId(chainId: Hex): NetworkClientId;
  getNetworkConfigurationByChainId(chainId: Hex): NetworkConfiguration | undefined;
  getNetworkConfigurationByNetworkClientId(networkClientId: NetworkClientId): NetworkConfiguration | undefined;
  getNetworkClientRegistry(): Record<NetworkClientId, NetworkClient>;
  addNetwork(fields: AddNetworkFields): NetworkConfiguration;
  updateNetwork(
    chainId: Hex,
    fields: UpdateNetworkFields,
    options?: { replacementSelectedRpcEndpointIndex?: number },
  ): Promise<NetworkConfiguration>;
  /** Fails for the selected network. */
  removeNetwork(chainId: Hex): void;
  /** Completes when the network has answered, or after a short wait when it does not. */
  setActiveNetwork(networkClientId: NetworkClientId): Promise<void>;
  /** Selects one of the node provider's networks by its name. */
  setProviderType(type: string): Promise<void>;
  /** Finds out anew whether a network answers; the selected one when none is named. Never fails, and blames no node while the phone is offline. */
  lookupNetwork(networkClientId?: NetworkClientId): Promise<void>;
  /** Nothing when the network does not tell. */
  getEIP1559Compatibility(networkClientId?: NetworkClientId): Promise<boolean | undefined>;
  getSelectedNetworkClient(): SelectedNetworkClient | undefined;
  getProviderAndBlockTracker(): Partial<SelectedNetworkClient>;
  /** Requests over the selected network, whichever that is at the time; nothing before the first selection. */
  getEthQuery(): EthQuery | undefined;
};

export type NetworkControllerActions =
  | ControllerGetStateAction<'NetworkController', NetworkState>
  | ActionsOf<'NetworkController', NetworkControllerMethods>;

export type NetworkControllerEvents =
  | ControllerStateChangeEvent<'NetworkController', NetworkState>
  | EventsOf<
      'NetworkController',
      {
        networkAdded: [configuration: NetworkConfiguration];
        networkRemoved: [configuration: NetworkConfiguration];
        networkWillChange: [state: NetworkState];
        networkDidChange: [state: NetworkState];
        nodaraIsBlocked: [];
        nodaraIsUnblocked: [];
      }
    >;

/** Its own names, and those of others that it uses. */
export type NetworkControllerMessenger = Messenger<
  'NetworkController',
  | NetworkControllerActions
  | AnalyticsControllerActions
  | ConnectivityControllerActions
  | RemoteFeatureFlagControllerActions,
  NetworkControllerEvents | ConnectivityControllerEvents | RemoteFeatureFlagControllerEvents
>;
