import type { ImageSourcePropType } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import {
  selectCustomNetworkConfigurationsByCaipChainId,
  selectPopularNetworkConfigurationsByCaipChainId,
} from '~/selectors/networkController';
import { getNetworkImageSource } from '~/util/networks';

export const ALL_NETWORKS_FILTER_VALUE = 'all';

export type NetworkFilterOption = {
  id: string;
  name: string;
  caipChainId: string;
  isSelected: false;
  imageSource?: ImageSourcePropType;
};

const selectNetworkFilterOptions = createSelector(
  [
    selectPopularNetworkConfigurationsByCaipChainId,
    selectNonEvmNetworkConfigurationsByChainId,
    selectCustomNetworkConfigurationsByCaipChainId,
  ],
  (popular, nonEvmById, custom): NetworkFilterOption[] => {
    const isEvm = ({ caipChainId }: { caipChainId: string }) => !(caipChainId in nonEvmById);
    const nonEvm = Object.entries(nonEvmById)
      .filter(([, network]) => !network.isTestnet)
      .map(([caipChainId, { name }]) => ({ caipChainId, name: name || caipChainId }));
    const options = new Map<string, NetworkFilterOption>();
    for (const { caipChainId: id, name } of [...popular.filter(isEvm), ...nonEvm, ...custom.filter(isEvm)]) {
      if (!id || options.has(id)) continue;
      options.set(id, {
        id,
        name,
        caipChainId: id,
        isSelected: false,
        imageSource: getNetworkImageSource({ chainId: id }),
      });
    }
    return [...options.values()];
  },
);

export const useNetworkFilterOptions = () => useSelector(selectNetworkFilterOptions);
