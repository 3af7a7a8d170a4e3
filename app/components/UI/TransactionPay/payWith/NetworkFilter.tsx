import { AvatarNetwork, FilterButton, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { strings } from '~/locales/i18n';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { getNetworkBadgeSource } from '~/util/assets';

export const NETWORK_FILTER_ALL_TEST_ID = 'transaction-pay-network-filter-all';
export const getNetworkFilterTestId = (chainId: string) => `transaction-pay-network-filter-${chainId}`;
export const getNetworkFilterAvatarTestId = (chainId: string) => `transaction-pay-network-filter-avatar-${chainId}`;

type NetworkFilterProps = {
  /** The networks that have tokens to choose from. */
  chainIds: readonly string[];
  /** Undefined for all networks. */
  selectedChainId: string | undefined;
  onSelect(chainId: string | undefined): void;
};

export function NetworkFilter({ chainIds, selectedChainId, onSelect }: NetworkFilterProps) {
  const tw = useTailwind();
  const networks = useNetworks().filter(({ chainId }) => chainIds.includes(chainId));
  if (networks.length < 2) return null;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={tw('-mx-6 grow-0')}
      contentContainerStyle={tw('gap-2 px-6 pb-3')}
    >
      <FilterButton
        isSelected={!selectedChainId}
        onPress={() => onSelect(undefined)}
        testID={NETWORK_FILTER_ALL_TEST_ID}
      >
        {strings('pay.all_networks')}
      </FilterButton>
      {networks.map(({ chainId, name, image }) => (
        <FilterButton
          key={chainId}
          isSelected={chainId === selectedChainId}
          startAccessory={
            <AvatarNetwork name={name} src={image} size="xs" testID={getNetworkFilterAvatarTestId(chainId)} />
          }
          onPress={() => onSelect(chainId)}
          testID={getNetworkFilterTestId(chainId)}
        >
          {name}
        </FilterButton>
      ))}
    </ScrollView>
  );
}

const selectNetworks = createSelector(
  [selectEvmNetworkConfigurationsByChainId, selectNonEvmNetworkConfigurationsByChainId],
  (evm, nonEvm) =>
    [...Object.values(evm), ...Object.values(nonEvm)].map(({ chainId, name }) => ({
      chainId,
      name,
      image: getNetworkBadgeSource(chainId),
    })),
);

/** All networks, EVM networks first. */
export const useNetworks = () => useSelector(selectNetworks);
