import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { DEPOSIT_NETWORKS_BY_CHAIN_ID } from '~/constants/deposit';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { getNetworkBadgeSource } from '~/util/assets';

/** Gives what is known of a chain by its CAIP-2 id. */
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

/** What a chain is called here: by the user, else by the providers, else by its id. */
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
