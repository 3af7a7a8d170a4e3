import { getHexEvmChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationsByCaipChainId } from '~/selectors/networkController';
import { PopularList } from '~/util/networks';
import { TRENDING_NETWORKS_LIST } from '../networks';

/** What the network filter is called. Only its first network counts. */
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
    // Some are ranked that the wallet does not offer to add.
    TRENDING_NETWORKS_LIST.find(({ caipChainId }) => caipChainId === chainId)?.name
  );
}
