import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
  Messenger,
} from '@nembra/controller-host';
import type { NetworkClientId, NetworkControllerActions } from '@nembra/network-controller';
import type { CaipAssetType, CaipChainId } from '@nembra/primitives';

/** A non-EVM network. */
export type MultichainNetworkConfiguration = {
  chainId: CaipChainId;
  name: string;
  /** The CAIP-19 id of the native asset, which ends in its coin type. */
  nativeCurrency: CaipAssetType;
  isEvm: false;
  isTestnet: boolean;
};

export type MultichainNetworkControllerState = {
  /** The non-EVM networks on which the wallet has accounts. */
  multichainNetworkConfigurationsByChainId: Record<CaipChainId, MultichainNetworkConfiguration>;
  /** The last selected non-EVM network. It is active while `isEvmSelected` is false. */
  selectedMultichainNetworkChainId: CaipChainId;
  isEvmSelected: boolean;
  /** The known EVM chains where accounts have been active, by lower-case address. */
  networksWithTransactionActivity: Record<string, { activeChains: number[] }>;
};

export type MultichainNetworkControllerMethods = {
  /**
   * Selects a network by its EVM client's id, or a non-EVM network by its CAIP-2 id. Throws if it is not configured.
   */
  setActiveNetwork(id: NetworkClientId | CaipChainId): Promise<void>;
};

export type MultichainNetworkControllerActions =
  | ControllerGetStateAction<'MultichainNetworkController', MultichainNetworkControllerState>
  | ActionsOf<'MultichainNetworkController', MultichainNetworkControllerMethods>;

export type MultichainNetworkControllerEvents =
  | ControllerStateChangeEvent<'MultichainNetworkController', MultichainNetworkControllerState>
  | EventsOf<'MultichainNetworkController', { networkDidChange: [id: NetworkClientId | CaipChainId] }>;

/** The controller's own actions and events, and those that it uses. */
export type MultichainNetworkControllerMessenger = Messenger<
  'MultichainNetworkController',
  MultichainNetworkControllerActions | NetworkControllerActions | AccountsControllerActions,
  MultichainNetworkControllerEvents | AccountsControllerEvents
>;
