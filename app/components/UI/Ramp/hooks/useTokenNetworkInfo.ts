import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { DEPOSIT_NETWORKS_BY_CHAIN_ID } from '~/constants/deposit';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { getNetworkBadgeSource } from '~/util/assets';

/** Returns a function that looks up a chain's name and icon by its CAIP-2 id. */
export function useTokenNetworkInfo() {
  const configurations = useSelector(selectNetworkConfigurationsByCaipChainId);
  return useCallback(
    (chainId: string) => ({
      networkName: configurations[chainId as keyof typeof configurations]?.name,
      depositNetworkName: DEPOSIT_NETWORKS_BY_CHAIN_ID[chainId]?.name,
      networkImageSource: getNetworkBadgeSource(chainId),
    }),
    [configurations],
  );
}

/** The name of a chain: the user's own, else the providers', else its id. */
export function useDepositCryptoCurrencyNetworkName() {
  const getInfo = useTokenNetworkInfo();
  return useCallback(
    (chainId: string | undefined) => {
      if (!chainId) return 'Unknown Network';
      const { networkName, depositNetworkName } = getInfo(chainId);
      return networkName ?? depositNetworkName ?? chainId;
    },
    [getInfo],
  );
}
