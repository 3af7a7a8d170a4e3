import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { useNftDetection } from './useNftDetection';

/**
 * Searches for new NFTs and checks whether the account still owns the listed ones. Either may fail without stopping the
 * other.
 */
export function useNftRefresh(): { refreshing: boolean; onRefresh(): Promise<void> } {
  const [refreshing, setRefreshing] = useState(false);
  const { detectNfts, chainIdsToDetectNftsFor } = useNftDetection();
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const onRefresh = useCallback(async () => {
    setRefreshing(true);
    const clientIds = chainIdsToDetectNftsFor.flatMap((chainId) => {
      const network = networks[chainId];
      return network?.rpcEndpoints[network.defaultRpcEndpointIndex]?.networkClientId ?? [];
    });
    const { NftController } = EngineHolder.context;
    await Promise.allSettled([
      detectNfts(),
      ...clientIds.map((clientId) => NftController.checkAndUpdateAllNftsOwnershipStatus(clientId)),
    ]);
    setRefreshing(false);
  }, [detectNfts, chainIdsToDetectNftsFor, networks]);
  return { refreshing, onRefresh };
}
