import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { MultichainNetworkControllerActions } from '@nembra/multichain-network-controller';
import type { NetworkControllerActions, NetworkControllerEvents } from '@nembra/network-controller';
import type { CaipAssetType, CaipChainId, Hex } from '@nembra/primitives';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

/**
 * The hex chain id for EVM networks, the CAIP-2 id for all others. These keys are stored: never change their format.
 */
export type NetworkStorageKey = Hex | CaipChainId;

export type NetworkEnablementControllerState = {
  /** By CAIP-2 namespace. Missing networks are not known yet. */
  enabledNetworkMap: Record<string, Record<NetworkStorageKey, boolean>>;
  nativeAssetIdentifiers: Record<CaipChainId, CaipAssetType>;
};

export type NativeAssetSource = {
  chainId: CaipChainId;
  /** The CAIP-19 id of the native asset, or its symbol. */
  nativeCurrency: string;
};

export type NetworkEnablementControllerMethods = {
  /** Enables this network and disables all others. */
  enableNetwork(chainId: NetworkStorageKey): void;
  /** Enables this network and disables the others in its namespace. */
  enableNetworkInNamespace(chainId: NetworkStorageKey, namespace: string): void;
  /** Enables exactly the configured popular networks. */
  enableAllPopularNetworks(): void;
  disableNetwork(chainId: NetworkStorageKey): void;
  isNetworkEnabled(chainId: NetworkStorageKey): boolean;
  /** This and the next two list only popular networks that are configured. */
  listPopularEvmNetworks(): Hex[];
  listPopularMultichainNetworks(): CaipChainId[];
  listPopularNetworks(): CaipChainId[];
  /** Adds the networks that were configured since the state was stored. */
  init(): Promise<void>;
  initNativeAssetIdentifiers(networks: readonly NativeAssetSource[]): Promise<void>;
};

export type NetworkEnablementControllerActions =
  | ControllerGetStateAction<'NetworkEnablementController', NetworkEnablementControllerState>
  | ActionsOf<'NetworkEnablementController', NetworkEnablementControllerMethods>;

export type NetworkEnablementControllerEvents = ControllerStateChangeEvent<
  'NetworkEnablementController',
  NetworkEnablementControllerState
>;

/** The controller's own actions and events, and those that it may use. */
export type NetworkEnablementControllerMessenger = Messenger<
  'NetworkEnablementController',
  NetworkEnablementControllerActions | NetworkControllerActions | MultichainNetworkControllerActions,
  NetworkEnablementControllerEvents | NetworkControllerEvents | TransactionControllerEvents
>;
