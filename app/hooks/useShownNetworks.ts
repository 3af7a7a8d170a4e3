import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectEnabledChainIds } from '~/selectors/assets/assetList';
import { selectHoldsMoneyElsewhere } from '~/selectors/assets/holdingsStatus';
import { selectNetworkConfigurations } from '~/selectors/networkController';
import { useNetworkEnablement } from './useNetworkEnablement';

export type ShownNetworks = {
  /** "All networks", "3 networks" or the name of the only one. */
  name: string;
  /** True if all popular networks are enabled, and the account has no assets on the others. */
  isAll: boolean;
  onlyChainId?: string;
};

/** The networks that lists and totals include. */
export function useShownNetworks(): ShownNetworks {
  const networks: Record<string, { name: string } | undefined> = useSelector(selectNetworkConfigurations);
  const chainIds = useSelector(selectEnabledChainIds).filter((chainId) => networks[chainId]);
  const holdsMoneyElsewhere = useSelector(selectHoldsMoneyElsewhere);
  const { popularNetworks } = useNetworkEnablement();
  const isAll = !holdsMoneyElsewhere && popularNetworks.every((chainId) => chainIds.includes(chainId));
  const onlyChainId = chainIds.length === 1 ? chainIds[0] : undefined;
  const several = isAll ? strings('wallet.all_networks') : strings('wallet.some_networks', { count: chainIds.length });
  return { name: (onlyChainId && networks[onlyChainId]?.name) || several, isAll, onlyChainId };
}
