import { getHexEvmChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { PopularList } from '~/util/networks';
import { TRENDING_NETWORKS_LIST } from '../networks';

/** Label of the network filter. Only the first network is used. */
export function useNetworkName(chainIds: readonly string[] | undefined): string {
  const configurations: Record<string, { name?: string } | undefined> = useSelector(
    selectNetworkConfigurationsByCaipChainId,
  );
  const chainId = chainIds?.[0];
  const known = useMemo(
    () => (chainId ? configurations[chainId]?.name || findPopularName(chainId) : undefined),
    [chainId, configurations],
  );
  return known ?? strings('trending.all_networks');
}

function findPopularName(chainId: string): string | undefined {
  const hexChainId = getHexEvmChainId(chainId);
  return (
    PopularList.find((network) => network.chainId === hexChainId)?.nickname ??
    // Some networks in the ranking cannot be added to the wallet.
    TRENDING_NETWORKS_LIST.find(({ caipChainId }) => caipChainId === chainId)?.name
  );
}
