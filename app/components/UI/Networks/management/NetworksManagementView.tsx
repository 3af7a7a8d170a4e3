/*
 * Draws the screen that lists the configured EVM networks, split into mainnets and test networks,
 * followed by networks that can still be added. One search text narrows the configured and the
 * addable networks alike. Pressing a row opens the form for that network, while its menu button
 * opens the menu whose overlay comes from useNetworkMenu. Choosing an addable network stores it as
 * the proposed one, which mounts the sheet for adding it until that sheet closes. The configured
 * networks are read from the store on each render, so local state holds just the search text and
 * the proposal.
 */
import { AvatarNetwork, Button, ListItem, Screen, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { GroupLabel } from '~/component-library/components/List/GroupLabel';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectChainId,
  selectEvmNetworkConfigurationsByChainId,
  selectNetworkConfigurationByChainId,
} from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { getNetworkImageSource, isTestNet, type PopularNetwork } from '~/util/networks';
import { AdditionalNetworks, useAdditionalNetworks } from '../add/AdditionalNetworks';
import { AddNetworkSheet } from '../add/AddNetworkSheet';
import { toNetworkToApprove } from '../add/NetworkToApprove';
import { matchesSearch } from '../lists/matchesSearch';
import { NetworkMenuButton } from '../lists/NetworkRow';
import { useNetworkMenu } from '../menu/useNetworkMenu';
import { NetworksManagementViewSelectorsIDs as ids, NETWORK_SELECTOR_TEST_IDS } from '../testIds';

/** All networks that the wallet has or can add. */
export function NetworksManagementView() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const [search, setSearch] = useState('');
  // Undefined means that no network is proposed, and the sheet is not mounted. Closing the sheet
  // must reset this, or the sheet would stay up.
  const [proposed, setProposed] = useState<PopularNetwork>();
  // With a chain ID the form opens for that network; without one it opens for a custom network.
  // The footer button calls this through an arrow function, because passing it directly as onPress
  // would hand the press event over as the chain ID.
  const openForm = (chainId?: Hex) => navigation.navigate('AddNetwork', { chainId });
  const menu = useNetworkMenu({ onEdit: openForm });
  const additional = useAdditionalNetworks(search);
  // Matches on the name alone, not on the chain ID or symbol. The result is split twice by
  // isTestNet with opposite conditions, so a found network lands in exactly one section. The
  // no-match text needs both lists to be empty: 0 found and 2 additional gives 2, and the text
  // stays away.
  const found = Object.values(useSelector(selectEvmNetworkConfigurationsByChainId)).filter(({ name }) =>
    matchesSearch(name, search),
  );
  const rowActions = { onEdit: openForm, onOpenMenu: menu.openMenu };

  // The menu overlay and the add sheet are siblings of the screen and come after it, so they are
  // drawn over its header and footer instead of scrolling with the list.
  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        onBack={navigation.goBack}
        footer={
          <Button isFullWidth testID={ids.ADD_CUSTOM_NETWORK_BUTTON} variant="secondary" onPress={() => openForm()}>
            {strings('networks.add_network')}
          </Button>
        }
      >
        <PageTitle title={strings('networks.title')} />
        <View style={tw('gap-6')}>
          <ActiveNetwork onPress={() => navigation.navigate(RouteNames.SHEET.NETWORK_SELECTOR)} />
          <SearchTextField
            testID={ids.SEARCH_INPUT}
            value={search}
            onChangeText={setSearch}
            placeholder={strings('networks.search')}
          />
        </View>
        <View testID={ids.SECTION_LIST}>
          <Section
            {...rowActions}
            testID={ids.ADDED_MAINNETS_SECTION}
            title={strings('networks.your_networks')}
            networks={found.filter(({ chainId }) => !isTestNet(chainId))}
          />
          <Section
            {...rowActions}
            testID={ids.ADDED_TESTNETS_SECTION}
            title={strings('networks.test_networks')}
            networks={found.filter(({ chainId }) => isTestNet(chainId))}
          />
          <AdditionalNetworks testID={ids.AVAILABLE_NETWORKS_SECTION} networks={additional} onAdd={setProposed} />
        </View>
        {found.length + additional.length === 0 ? (
          <Text testID={ids.EMPTY_STATE} color={TextColor.TextAlternative} twClassName="pt-12 text-center">
            {strings('networks.no_match')}
          </Text>
        ) : null}
      </Screen>
      {menu.overlay}
      {proposed ? (
        <AddNetworkSheet
          network={toNetworkToApprove(proposed)}
          showPopularNetworkModal
          onClose={() => setProposed(undefined)}
        />
      ) : null}
    </View>
  );
}

function ActiveNetwork({ onPress }: { onPress: () => void }) {
  const chainId = useSelector(selectChainId);
  // Selects just the name, a string, so other changes to the configuration do not render this
  // field again. A chain without a configuration yields undefined: the field then shows the
  // unknown-network label, and the avatar gets an empty name.
  const name = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const label = strings('networks.active_network');
  return (
    <LabeledField label={label}>
      <FieldButton
        testID={NETWORK_SELECTOR_TEST_IDS.CONTEXTUAL_NETWORK_PICKER}
        label={label}
        value={name ?? strings('network_information.unknown_network')}
        startAccessory={<AvatarNetwork size="sm" name={name ?? ''} src={getNetworkImageSource({ chainId })} />}
        onPress={onPress}
      />
    </LabeledField>
  );
}

type SectionProps = {
  title: string;
  /**
   * Already narrowed by the search and by network type; the section draws these in the given
   * order.
   */
  networks: NetworkConfiguration[];
  onEdit: (chainId: Hex) => void;
  onOpenMenu: (chainId: Hex) => void;
  testID: string;
};

function Section({ title, networks, onEdit, onOpenMenu, testID }: SectionProps) {
  const tw = useTailwind();
  // Hides the heading together with the rows, so a search that matches one test network leaves no
  // empty mainnet group above it. The return has to stay below the hook, since React needs the
  // same hooks on every render.
  if (networks.length === 0) return null;
  return (
    <View testID={testID}>
      <GroupLabel>{title}</GroupLabel>
      {networks.map(({ chainId, name, nativeCurrency }) => (
        <View key={chainId} style={tw('flex-row items-center gap-4')}>
          <View style={tw('flex-1')}>
            <ListItem
              testID={ids.NETWORK_ITEM(chainId)}
              avatar={<AvatarNetwork size="lg" name={name} src={getNetworkImageSource({ chainId })} />}
              title={name}
              description={strings('networks.fees_in', { symbol: nativeCurrency })}
              onPress={() => onEdit(chainId)}
            />
          </View>
          <NetworkMenuButton
            testID={ids.NETWORK_MENU_BUTTON(chainId)}
            name={name}
            onPress={() => onOpenMenu(chainId)}
          />
        </View>
      ))}
    </View>
  );
}
