import { AvatarNetwork, FontWeight, SelectButton, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { useNetworkEnablement } from '~/hooks/useNetworkEnablement';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectEnabledChainIds } from '~/selectors/assets/assetList';
import { selectNetworkConfigurations } from '~/selectors/networkController';
import { getNetworkBadgeSource } from '~/util/assets';
import { TOKEN_LIST_LINKS } from '../links';

/** Tells which networks a list takes in; a press leads to the choice. */
export function NetworkFilter({ isDisabled, testID }: { isDisabled?: boolean; testID: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const networks: Record<string, { name: string } | undefined> = useSelector(selectNetworkConfigurations);
  const chainIds = useSelector(selectEnabledChainIds).filter((chainId) => networks[chainId]);
  const { popularNetworks } = useNetworkEnablement();
  const open = TOKEN_LIST_LINKS.networks;
  if (!open) return null;

  const only = chainIds.length === 1 ? chainIds[0] : undefined;
  const several = popularNetworks.every((chainId) => chainIds.includes(chainId))
    ? strings('wallet.all_networks')
    : strings('wallet.some_networks', { count: chainIds.length });
  const name = (only && networks[only]?.name) || several;
  return (
    <SelectButton
      variant="bare"
      size="sm"
      onPress={() => open(navigate)}
      isDisabled={isDisabled}
      testID={testID}
      accessibilityLabel={strings('wallet.network_filter', { networks: name })}
      startAccessory={only && <AvatarNetwork name={name} src={getNetworkBadgeSource(only)} size="xs" />}
      textProps={{ color: TextColor.TextAlternative, fontWeight: FontWeight.Regular }}
      twClassName="shrink"
    >
      {name}
    </SelectButton>
  );
}
