import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { findBuiltInNetwork } from '../cash/getNetworkName';

/** The wallet's known name of a network, or else the name that the user gave it. */
export function useNetworkName(chainId: Hex | undefined): string | undefined {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  if (!chainId) return undefined;
  return findBuiltInNetwork(chainId)?.shortName ?? configurations[chainId]?.name ?? chainId;
}
