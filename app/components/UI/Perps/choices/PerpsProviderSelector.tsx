import {
  type BottomSheetRef,
  FilterButton,
  Icon,
  IconSize,
  LARGEST_SCALE_IN_BAR,
  ListItem,
  Tag,
  toast,
} from '@nembra/design-system';
import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectPerpsMyxProviderEnabledFlag } from '~/selectors/featureFlagController/perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import { translatePerpsError } from '~/util/perps';
import { PerpsProviderSelectorsIDs as ids } from '../testIds';
import {
  PROVIDER_NETWORK_OPTIONS,
  type ProviderNetworkOption,
  usePerpsNetwork,
  usePerpsNetworkConfig,
} from './providers';

/** Shows the network in the home's header. Always visible on the test network, where the money has no value. */
export function PerpsNetworkBadge({ onPress }: { onPress: () => void }) {
  const hasChoice = useSelector(selectPerpsMyxProviderEnabledFlag);
  const isTestnet = usePerpsNetwork() === 'testnet';
  if (hasChoice) return <PerpsProviderSelectorBadge onPress={onPress} />;
  if (!isTestnet) return null;
  return (
    <Tag severity="warning" twClassName="self-center" testID={ids.TESTNET_BADGE}>
      Testnet
    </Tag>
  );
}

export function PerpsProviderSelectorBadge({ onPress }: { onPress: () => void }) {
  const network = usePerpsNetwork() === 'testnet' ? 'Testnet' : 'Mainnet';
  return (
    <FilterButton
      size="sm"
      onPress={onPress}
      accessibilityLabel={strings('perps.provider.badge', { network })}
      endAccessory={<Icon name="ArrowDown" size={IconSize.Sm} />}
      textProps={{ maxFontSizeMultiplier: LARGEST_SCALE_IN_BAR }}
      testID={ids.BADGE}
    >
      {network}
    </FilterButton>
  );
}

/** The available exchanges and their networks. */
export function PerpsProviderSelectorSheet({ onClose }: { onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const { toggleTestnet, switchProvider } = usePerpsNetworkConfig();
  const { activeProvider = 'hyperliquid', isTestnet = false } = useSelector(selectPerpsControllerState) ?? {};
  const [isSwitching, setSwitching] = useState(false);
  const available = EngineHolder.context.PerpsController.getAvailableProviders();
  const options = PROVIDER_NETWORK_OPTIONS.filter(
    ({ providerId }) => providerId === activeProvider || available.includes(providerId),
  );

  async function choose(option: ProviderNetworkOption): Promise<void> {
    setSwitching(true);
    const provider = option.providerId === activeProvider ? { success: true } : await switchProvider(option.providerId);
    const isElsewhere = provider.success && option.isTestnet !== isTestnet;
    const { success, error }: { success: boolean; error?: string } = isElsewhere ? await toggleTestnet() : provider;
    setSwitching(false);
    if (success) sheet.current?.onCloseBottomSheet();
    else toast({ title: translatePerpsError(error), severity: 'danger' });
  }

  return (
    <TitledSheet ref={sheet} title={strings('perps.provider.title')} onClose={onClose} testID={ids.SHEET}>
      {options.map((option) => (
        <ListItem
          key={option.id}
          title={`${option.name} ${option.network}`}
          description={option.isTestnet ? strings('perps.provider.play_money') : option.description}
          isSelected={option.providerId === activeProvider && option.isTestnet === isTestnet}
          isDisabled={isSwitching}
          onPress={() => void choose(option)}
          testID={`${ids.OPTION}${option.id}`}
        />
      ))}
    </TitledSheet>
  );
}
