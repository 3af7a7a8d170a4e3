import { getDefaultNetworkControllerState, type NetworkState } from '@nembra/network-controller';
import {
  type CaipChainId,
  type Hex,
  isCaipChainId,
  type NetworkConfiguration,
  type RpcEndpoint,
} from '@nembra/primitives';
import { createSelector } from 'reselect';
import { buildSettings } from '~/platform/build-settings';
import type { RootState } from '~/store/types';
import {
  createProviderConfig,
  getNetworkConfigurationsByCaipChainId,
  getNetworkImageSource,
  getNetworkNameFromProviderConfig,
  POPULAR_NETWORK_CHAIN_IDS,
} from '~/util/networks';
import {
  selectIsEvmNetworkSelected,
  selectNonEvmNetworkConfigurationsByChainId,
  selectSelectedNonEvmNetworkChainId,
} from './multichainNetworkController';

// The networks of a new wallet, for screens that render before the Engine has started.
const initialState: NetworkState = getDefaultNetworkControllerState({ nodeUrlForm: buildSettings.nodeUrlForm });

const selectNetworkControllerState = (state: RootState) =>
  state.engine.backgroundState.NetworkController ?? initialState;

export const selectNetworkClientId = (state: RootState) => selectNetworkControllerState(state).selectedNetworkClientId;

export const selectEvmNetworkConfigurationsByChainId = (state: RootState) =>
  selectNetworkControllerState(state).networkConfigurationsByChainId;

const selectNetworksMetadata = (state: RootState) => selectNetworkControllerState(state).networksMetadata;

type SelectedNetwork = { configuration: NetworkConfiguration; endpoint: RpcEndpoint };

const selectSelectedNetwork = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectNetworkClientId],
  (configurations, networkClientId): SelectedNetwork => {
    const configured = Object.values(configurations);
    const selected = configured.find((configuration) => findEndpoint(configuration, networkClientId));
    // This is safe: the controller always has at least one network, and each has an endpoint.
    const configuration = selected ?? (configured[0] as NetworkConfiguration);
    const { rpcEndpoints, defaultRpcEndpointIndex } = configuration;
    const endpoint =
      findEndpoint(configuration, networkClientId) ?? (rpcEndpoints[defaultRpcEndpointIndex] as RpcEndpoint);
    return { configuration, endpoint };
  },
);

export const selectEvmChainId = (state: RootState) => selectSelectedNetwork(state).configuration.chainId;
export const selectEvmTicker = (state: RootState) => selectSelectedNetwork(state).configuration.nativeCurrency;

/** The hex or CAIP-2 id of the selected network. */
export const selectChainId = (state: RootState): Hex | CaipChainId =>
  selectIsEvmNetworkSelected(state) ? selectEvmChainId(state) : selectSelectedNonEvmNetworkChainId(state);

export const selectProviderConfig = createSelector([selectSelectedNetwork], ({ configuration, endpoint }) =>
  createProviderConfig(configuration, endpoint),
);
export const selectProviderType = (state: RootState) => selectProviderConfig(state).type;
/** The stored RPC URL, which may contain a key. To show it, use `formatRpcUrlForDisplay`. */
export const selectRpcUrl = (state: RootState) => selectSelectedNetwork(state).endpoint.url;

/** Every network: EVM networks by hex chain id, the others by CAIP-2 chain id. */
export const selectNetworkConfigurations = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectNonEvmNetworkConfigurationsByChainId],
  (evm, nonEvm) => ({ ...evm, ...nonEvm }),
);

export const selectNetworkConfigurationsByCaipChainId = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectNonEvmNetworkConfigurationsByChainId],
  getNetworkConfigurationsByCaipChainId,
);

export const selectPopularNetworkConfigurationsByCaipChainId = createSelector(
  [selectNetworkConfigurationsByCaipChainId],
  (configurations) => Object.values(configurations).filter(({ chainId }) => POPULAR_NETWORK_CHAIN_IDS.has(chainId)),
);

/** All networks except the popular ones: test networks and those that the user has added. */
export const selectCustomNetworkConfigurationsByCaipChainId = createSelector(
  [selectNetworkConfigurationsByCaipChainId],
  (configurations) => Object.values(configurations).filter(({ chainId }) => !POPULAR_NETWORK_CHAIN_IDS.has(chainId)),
);

export const selectNetworkConfigurationByChainId = (state: RootState, chainId: string) =>
  isCaipChainId(chainId)
    ? selectNetworkConfigurationsByCaipChainId(state)[chainId]
    : selectEvmNetworkConfigurationsByChainId(state)[chainId as Hex];

export const selectTickerByChainId = (state: RootState, chainId: string) =>
  selectEvmNetworkConfigurationsByChainId(state)[chainId as Hex]?.nativeCurrency;

/** Whether EIP-1559 fees are supported. This depends only on the network, since all kinds of accounts can pay them. */
export const checkNetworkAndAccountSupports1559 = (state: RootState, networkClientId: string) =>
  selectNetworksMetadata(state)[networkClientId]?.EIPS[1559] === true;

export const selectNetworkName = createSelector([selectProviderConfig], getNetworkNameFromProviderConfig);

export const selectNetworkImageSource = createSelector([selectProviderConfig], ({ type, chainId }) =>
  getNetworkImageSource({ networkType: type, chainId }),
);

export function findEndpoint(
  configuration: NetworkConfiguration | undefined,
  networkClientId: string | undefined,
): RpcEndpoint | undefined {
  return configuration?.rpcEndpoints.find((endpoint) => endpoint.networkClientId === networkClientId);
}
