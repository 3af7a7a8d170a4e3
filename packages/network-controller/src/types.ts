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
  /** The node provider blocks the user's region. */
  Blocked: 'blocked',
} as const;
export type NetworkStatus = (typeof NetworkStatus)[keyof typeof NetworkStatus];

export type NetworkMetadata = {
  status: NetworkStatus;
  /** By EIP number: whether the network supports it. A missing entry is not known yet. */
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

/** `forced`: use only the failover endpoints, if there are any. Only the node provider's networks have them. */
export type RpcFailoverMode = 'forced' | 'enabled' | 'disabled';

export type NodeRequest = { method: string; params?: unknown };

/** Sends requests to one chain. Errors have the `code` of the JSON-RPC error. */
export type Provider = {
  request<Result = unknown>(request: NodeRequest): Promise<Result>;
};

/** Follows the newest block of one chain. */
export type BlockTracker = {
  /** The newest known block number; the node is asked when none is known. */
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
  /** The provider for dapps, which reads at newer blocks. */
  pageProvider: Provider;
  blockTracker: BlockTracker;
  destroy(): void;
};

/** Callers can keep these objects: they follow every later switch. */
export type SelectedNetworkClient = { provider: EthQuery; blockTracker: BlockTracker };

export type AddNetworkFields = Omit<NetworkConfiguration, 'lastUpdatedAt' | 'rpcEndpoints'> & {
  rpcEndpoints: (Omit<RpcEndpoint, 'networkClientId'> & { networkClientId?: NetworkClientId })[];
};
export type UpdateNetworkFields = AddNetworkFields;

export type NetworkControllerMethods = {
  /** Selects the stored network. Before this call no client is selected. */
  init(): void;
  /** Throws for an unknown id. */
  getNetworkClientById(networkClientId: NetworkClientId): NetworkClient;
  /** The client of the chain's default endpoint. Throws for an unknown chain. */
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
  /** Throws for the selected network. */
  removeNetwork(chainId: Hex): void;
  /** Resolves when the network has answered, or after a short time without an answer. */
  setActiveNetwork(networkClientId: NetworkClientId): Promise<void>;
  /** Selects one of the node provider's networks by its name. */
  setProviderType(type: string): Promise<void>;
  /**
   * Checks again whether a network answers; by default the selected one. Never throws, and does not change the status
   * while the phone is offline.
   */
  lookupNetwork(networkClientId?: NetworkClientId): Promise<void>;
  /** Undefined when the network does not answer. */
  getEIP1559Compatibility(networkClientId?: NetworkClientId): Promise<boolean | undefined>;
  getSelectedNetworkClient(): SelectedNetworkClient | undefined;
  getProviderAndBlockTracker(): Partial<SelectedNetworkClient>;
  /** Sends requests to the network that is selected at the time; undefined before the first selection. */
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

/** The controller's own actions and events, and those of others that it uses. */
export type NetworkControllerMessenger = Messenger<
  'NetworkController',
  | NetworkControllerActions
  | AnalyticsControllerActions
  | ConnectivityControllerActions
  | RemoteFeatureFlagControllerActions,
  NetworkControllerEvents | ConnectivityControllerEvents | RemoteFeatureFlagControllerEvents
>;
