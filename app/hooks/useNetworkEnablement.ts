import { type NetworkStorageKey, POPULAR_NETWORKS } from '@nembra/network-enablement-controller';
import { isCaipChainId, KnownCaipNamespace, parseCaipChainId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectEnabledNetworksByNamespace } from '~/selectors/networkEnablementController';

/** The networks that lists and totals include, and functions that change them. */
export function useNetworkEnablement() {
  const enabledNetworksByNamespace = useSelector(selectEnabledNetworksByNamespace);
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const chainId = useSelector(selectChainId);
  const namespace = isCaipChainId(chainId) ? parseCaipChainId(chainId).namespace : KnownCaipNamespace.Eip155;

  return useMemo(() => {
    const controller = () => EngineHolder.context.NetworkEnablementController;
    return {
      /** The CAIP-2 namespace of the selected network. */
      namespace,
      enabledNetworksByNamespace,
      enabledNetworksForCurrentNamespace: enabledNetworksByNamespace[namespace] ?? {},
      /** The hex chain ids of the popular EVM networks that are configured. */
      popularNetworks: POPULAR_NETWORKS.filter((id) => configurations[id]),
      enableNetwork: (id: NetworkStorageKey) => controller().enableNetwork(id),
      enableNetworkInNamespace: (id: NetworkStorageKey, ofNamespace: string) =>
        controller().enableNetworkInNamespace(id, ofNamespace),
      enableAllPopularNetworks: () => controller().enableAllPopularNetworks(),
      disableNetwork: (id: NetworkStorageKey) => controller().disableNetwork(id),
    };
  }, [namespace, enabledNetworksByNamespace, configurations]);
}
