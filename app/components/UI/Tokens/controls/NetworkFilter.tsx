import { AvatarNetwork, FontWeight, SelectButton, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useShownNetworks } from '~/hooks/useShownNetworks';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { getNetworkBadgeSource } from '~/util/assets';
import { TOKEN_LIST_LINKS } from '../links';

/** Shows which networks a list includes. A press opens the selection. */
export function NetworkFilter({ isDisabled, testID }: { isDisabled?: boolean; testID: string }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { name, onlyChainId: only } = useShownNetworks();
  const open = TOKEN_LIST_LINKS.networks;
  if (!open) return null;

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
