import { AvatarNetwork, FilterButton, useTailwind } from '@nembra/design-system';
import { ScrollView } from 'react-native';
import { strings } from '~/locales/i18n';
import { useDepositCryptoCurrencyNetworkName, useTokenNetworkInfo } from '../hooks/useTokenNetworkInfo';

type NetworksFilterBarProps = {
  /** CAIP-2 ids. */
  chainIds: readonly string[];
  /** Undefined for all networks. */
  selectedChainId: string | undefined;
  onSelect(chainId: string | undefined): void;
};

export function NetworksFilterBar({ chainIds, selectedChainId, onSelect }: NetworksFilterBarProps) {
  const tw = useTailwind();
  const getNetworkName = useDepositCryptoCurrencyNetworkName();
  const getInfo = useTokenNetworkInfo();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 pb-3')}
    >
      <FilterButton isSelected={!selectedChainId} onPress={() => onSelect(undefined)}>
        {strings('fiat_on_ramp.all_networks')}
      </FilterButton>
      {chainIds.map((chainId) => {
        const name = getNetworkName(chainId);
        return (
          <FilterButton
            key={chainId}
            isSelected={chainId === selectedChainId}
            startAccessory={<AvatarNetwork name={name} src={getInfo(chainId).networkImageSource} size="xs" />}
            onPress={() => onSelect(chainId)}
          >
            {name}
          </FilterButton>
        );
      })}
    </ScrollView>
  );
}
