import type { NetworkState } from '@nembra/network-controller';
import { getHexEvmChainId, KnownCaipNamespace } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';

const NO_NETWORKS: NetworkState['networkConfigurationsByChainId'] = Object.freeze({});

const NON_EVM_NETWORK_NAMES: Record<string, string> = {
  [KnownCaipNamespace.Solana]: 'Solana',
  [KnownCaipNamespace.Bip122]: 'Bitcoin',
  [KnownCaipNamespace.Tron]: 'Tron',
  [KnownCaipNamespace.Stellar]: 'Stellar',
};

export const selectEvmNetworks = (state: RootState) =>
  state.engine.backgroundState.NetworkController?.networkConfigurationsByChainId ?? NO_NETWORKS;

/** Gives a lookup: the name under which people know a chain, given as a hex or CAIP-2 id. */
export const selectNameOfNetwork = createSelector([selectEvmNetworks], (networks) => (chainId: string): string => {
  const evmChainId = getHexEvmChainId(chainId);
  const name = evmChainId ? networks[evmChainId]?.name : NON_EVM_NETWORK_NAMES[chainId.split(':')[0]!];
  return name ?? chainId;
});

export const selectNetworkName = (chainId: string) => (state: RootState) => selectNameOfNetwork(state)(chainId);

/** Where the chain's own explorer shows an address; nothing for a chain without one. */
export const selectAddressExplorerUrl = (chainId: string, address: string) => (state: RootState) => {
  const evmChainId = getHexEvmChainId(chainId);
  const network = evmChainId ? selectEvmNetworks(state)[evmChainId] : undefined;
  const explorerUrl = network?.blockExplorerUrls[network.defaultBlockExplorerUrlIndex ?? 0];
  return explorerUrl && `${explorerUrl.replace(/\/+$/, '')}/address/${address}`;
};
