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

/** A network that is no EVM network. */
export type MultichainNetworkConfiguration = {
  chainId: CaipChainId;
  name: string;
  /** The native asset, whose coin type the id ends with. */
  nativeCurrency: CaipAssetType;
  isEvm: false;
  isTestnet: boolean;
};

export type MultichainNetworkControllerState = {
  /** The networks that the wallet can serve, beside the EVM ones. */
  multichainNetworkConfigurationsByChainId: Record<CaipChainId, MultichainNetworkConfiguration>;
  /** The one selected last. It counts while `isEvmSelected` is false. */
  selectedMultichainNetworkChainId: CaipChainId;
  isEvmSelected: boolean;
  /** The EVM chains on which accounts have been active, by lower-case address, as far as that is known. */
  networksWithTransactionActivity: Record<string, { activeChains: number[] }>;
};

export type MultichainNetworkControllerMethods = {
  /** Selects a network by its EVM client's id, or by the CAIP-2 id of any other. Fails for one that is not configured. */
  setActiveNetwork(id: NetworkClientId | CaipChainId): Promise<void>;
};

export type MultichainNetworkControllerActions =
  | ControllerGetStateAction<'MultichainNetworkController', MultichainNetworkControllerState>
  | ActionsOf<'MultichainNetworkController', MultichainNetworkControllerMethods>;

export type MultichainNetworkControllerEvents =
  | ControllerStateChangeEvent<'MultichainNetworkController', MultichainNetworkControllerState>
  | EventsOf<'MultichainNetworkController', { networkDidChange: [id: NetworkClientId | CaipChainId] }>;

/** Its own names, and those of others that it uses. */
export type MultichainNetworkControllerMessenger = Messenger<
  'MultichainNetworkController',
  MultichainNetworkControllerActions | NetworkControllerActions | AccountsControllerActions,
  MultichainNetworkControllerEvents | AccountsControllerEvents
>;
