/*
 * Offers the networks of the wallet's popular list that the user has not added yet. The hook
 * selects them and the component draws them, so a caller can use the result for other decisions,
 * such as whether anything was found. Pressing a row only hands the network to `onAdd`; nothing is
 * stored here.
 */
import {
  AvatarNetwork,
  ButtonIcon,
  FontWeight,
  IconColor,
  ListItem,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { GroupLabel } from '~/component-library/components/List/GroupLabel';
import { strings } from '~/locales/i18n';
import { selectAdditionalNetworksBlacklistFeatureFlag } from '~/selectors/featureFlagController/networks';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { showAlert } from '~/util/alert';
import { PopularList, type PopularNetwork } from '~/util/networks';
import { matchesSearch } from '../lists/matchesSearch';
import { NetworkListModalSelectorsIDs } from '../testIds';

/**
 * Reads the stored networks through a selector, so a network leaves the result once it has been
 * added and comes back when it is deleted. Chain ids withheld by the feature flag are left out
 * whatever the search text is.
 */
export function useAdditionalNetworks(search = ''): PopularNetwork[] {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const withheld = useSelector(selectAdditionalNetworksBlacklistFeatureFlag);
  return PopularList.filter(
    ({ chainId, nickname }) =>
      !configurations[chainId] && !withheld.includes(chainId) && matchesSearch(nickname, search),
  );
}

export type AdditionalNetworksProps = {
  networks: readonly PopularNetwork[];
  onAdd: (network: PopularNetwork) => void;
  testID?: string;
};

export function AdditionalNetworks({ networks, onAdd, testID }: AdditionalNetworksProps) {
  const tw = useTailwind();
  // Without networks the title and its info button disappear as well. The return has to stay below
  // the hook, since React needs the same hooks in each render.
  if (networks.length === 0) return null;
  const title = strings('networks.additional_networks');
  return (
    <View testID={testID}>
      <View style={tw('flex-row items-center gap-1 pt-4')}>
        <GroupLabel twClassName="">{title}</GroupLabel>
        <ButtonIcon
          testID={NetworkListModalSelectorsIDs.TOOLTIP}
          iconName="Info"
          size="sm"
          iconProps={{ color: IconColor.IconAlternative }}
          accessibilityLabel={strings('networks.about', { name: title })}
          onPress={() => showAlert({ title, message: strings('networks.additional_networks_description') })}
        />
      </View>
      {networks.map((network) => (
        <ListItem
          key={network.chainId}
          variant="one-line"
          avatar={<AvatarNetwork name={network.nickname} src={network.rpcPrefs.imageSource} />}
          title={network.nickname}
          value={strings('networks.add')}
          valueProps={{ color: TextColor.PrimaryDefault, fontWeight: FontWeight.Medium }}
          onPress={() => onAdd(network)}
        />
      ))}
    </View>
  );
}
