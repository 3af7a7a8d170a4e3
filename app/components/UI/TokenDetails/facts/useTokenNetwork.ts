/*
 * Describes a token's network from the wallet's own configuration first, then from the list of
 * popular networks. A name that neither has is made from the decimal chain id, so there is always
 * one to show.
 */
import { getHexEvmChainId } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId, selectTickerByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getDecimalChainId, PopularList, type PopularNetwork } from '~/util/networks';

export type TokenNetwork = {
  name: string;
  /** Symbol of the native coin. */
  ticker?: string;
  isInWallet: boolean;
  /** How to add the network, if the wallet knows it. */
  popular?: PopularNetwork;
};

export function useTokenNetwork(chainId: string): TokenNetwork {
  // Also tells whether the wallet has the network: isInWallet is true only if this name was found,
  // not when a fallback is used.
  const name = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const ticker = useSelector((state: RootState) => selectTickerByChainId(state, chainId));
  // The list is searched by hexadecimal id, so the given id is converted first.
  const popular = PopularList.find((network) => network.chainId === getHexEvmChainId(chainId));
  return {
    name: name ?? popular?.nickname ?? strings('asset_overview.unknown_network', { id: getDecimalChainId(chainId) }),
    ticker: ticker ?? popular?.ticker,
    isInWallet: name !== undefined,
    popular,
  };
}
