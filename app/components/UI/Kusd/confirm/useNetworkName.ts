import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { findBuiltInNetwork } from '../cash/getNetworkName';

/** How people call a network: as the wallet knows it, else as its owner has named it. */
export function useNetworkName(chainId: Hex | undefined): string | undefined {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  if (!chainId) return undefined;
  return findBuiltInNetwork(chainId)?.shortName ?? configurations[chainId]?.name ?? chainId;
}
