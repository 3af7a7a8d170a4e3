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

/** EVM networks have their hex chain id, all others their CAIP-2 id. Stored: never change this. */
export type NetworkStorageKey = Hex | CaipChainId;

export type NetworkEnablementControllerState = {
  /** By CAIP-2 namespace. A network that is not there is not known yet. */
  enabledNetworkMap: Record<string, Record<NetworkStorageKey, boolean>>;
  nativeAssetIdentifiers: Record<CaipChainId, CaipAssetType>;
};

export type NativeAssetSource = {
  chainId: CaipChainId;
  /** The CAIP-19 id of the native asset, or its symbol. */
  nativeCurrency: string;
};

export type NetworkEnablementControllerMethods = {
  /** Makes it the only enabled network of all. */
  enableNetwork(chainId: NetworkStorageKey): void;
  /** Makes it the only enabled network of its namespace. */
  enableNetworkInNamespace(chainId: NetworkStorageKey, namespace: string): void;
  /** Enables exactly the popular networks that are configured. */
  enableAllPopularNetworks(): void;
  disableNetwork(chainId: NetworkStorageKey): void;
  isNetworkEnabled(chainId: NetworkStorageKey): boolean;
  /** The popular networks that are configured, as are those of the next two. */
  listPopularEvmNetworks(): Hex[];
  listPopularMultichainNetworks(): CaipChainId[];
  listPopularNetworks(): CaipChainId[];
  /** Takes in what has been configured since the state was written. */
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

/** Its own names, and those of others that it may use. */
export type NetworkEnablementControllerMessenger = Messenger<
  'NetworkEnablementController',
  NetworkEnablementControllerActions | NetworkControllerActions | MultichainNetworkControllerActions,
  NetworkEnablementControllerEvents | NetworkControllerEvents | TransactionControllerEvents
>;
