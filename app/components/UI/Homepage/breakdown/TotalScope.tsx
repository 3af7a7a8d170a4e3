/*
 * Renders a small button that names the networks behind the total and opens the network manager
 * when pressed. It takes no props, because useShownNetworks supplies the selection.
 */
import { AvatarNetwork, SelectButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useShownNetworks } from '~/hooks/useShownNetworks';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { getNetworkBadgeSource } from '~/util/assets';
import { HomepageBalanceBreakdownTestIds as ids } from '../testIds';

/** Names the networks that the total includes. Without it, money on other networks would seem to be missing. */
export function TotalScope() {
  const { navigate } = useNavigation<NavigationReference>();
  const { name, isAll, onlyChainId } = useShownNetworks();
  // With all networks included there is nothing to explain, so no button is drawn. Both hooks have
  // already run by then, which keeps their order the same when the selection changes.
  if (isAll) return null;
  return (
    <SelectButton
      size="sm"
      onPress={() => navigate(RouteNames.SHEET.NETWORK_MANAGER)}
      startAccessory={onlyChainId && <AvatarNetwork name={name} src={getNetworkBadgeSource(onlyChainId)} size="xs" />}
      testID={ids.HERO_SCOPE}
      twClassName="max-w-full self-start"
    >
      {strings('homepage.only_on', { networks: name })}
    </SelectButton>
  );
}
