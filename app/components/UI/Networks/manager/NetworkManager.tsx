/*
 * Draws a bottom sheet with two tabs, popular and custom networks, below a row that selects all
 * popular networks at once. Rows pass their choice to useNetworkSelection together with
 * dismissModal, which closes the sheet once the choice is stored. Edits and new custom networks
 * leave for the form through the sheet's close call. A single menu state lives in the top
 * component and is handed to whichever list is showing, so its overlay can be drawn outside the
 * sheet.
 */
import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ListItem,
  SegmentedControl,
  Text,
  TextColor,
} from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { selectShowFiatInTestnets } from '~/selectors/settings';
import { AdditionalNetworks, useAdditionalNetworks } from '../add/AdditionalNetworks';
import { useAddPopularNetwork } from '../add/useAddPopularNetwork';
import { NetworkRow } from '../lists/NetworkRow';
import { isTestNetwork, TestNetworksSwitch } from '../lists/TestNetworksSwitch';
import { NetworkType, useUsableNetworks } from '../lists/useNetworksByNamespace';
import { type NetworkMenu, useNetworkMenu } from '../menu/useNetworkMenu';
import { NETWORK_MULTI_SELECTOR_TEST_IDS as ids, NetworkListModalSelectorsIDs } from '../testIds';
import { AccountGroupBalancePerChain } from './AccountGroupBalancePerChain';
import { useNetworkSelection } from './useNetworkSelection';

/** A sheet for choosing what the wallet shows: all popular networks, or a single one. */
export function NetworkManager() {
  const navigation = useNavigation<NavigationReference>();
  const sheet = useRef<BottomSheetRef>(null);
  const showsCustom = useUsableNetworks({ networkType: NetworkType.Custom }).areAnyNetworksSelected;
  // The selection decides just the first tab: custom if any custom network is selected, popular
  // otherwise. Later changes of the selection do not move the user to another tab, because
  // useState ignores its argument after the first render.
  const [tab, setTab] = useState<NetworkType>(showsCustom ? NetworkType.Custom : NetworkType.Popular);
  const dismissModal = () => sheet.current?.onCloseBottomSheet();
  // Navigation is passed as the callback of the close call instead of being run next to it, so
  // that the form does not open while this sheet is still in front.
  const openForm = (chainId?: Hex) =>
    sheet.current?.onCloseBottomSheet(() => navigation.navigate('AddNetwork', { chainId }));
  const menu = useNetworkMenu({ onEdit: openForm });
  // The two lists are separate component types, so changing the tab unmounts one and mounts the
  // other. That lets each call its own set of hooks, which a condition inside one component would
  // not allow.
  const List = tab === NetworkType.Popular ? PopularNetworks : CustomNetworks;

  return (
    <>
      <TitledSheet
        ref={sheet}
        testID={ids.CONTAINER}
        title={strings('networks.title')}
        goBack={navigation.goBack}
        isTall
        top={
          <SegmentedControl
            value={tab}
            onChange={(value) => setTab(value as NetworkType)}
            options={[
              { value: NetworkType.Popular, label: strings('networks.popular'), testID: ids.POPULAR_TAB },
              { value: NetworkType.Custom, label: strings('networks.custom'), testID: ids.CUSTOM_TAB },
            ]}
          />
        }
        footer={
          tab === NetworkType.Custom ? (
            <Button
              isFullWidth
              testID={NetworkListModalSelectorsIDs.ADD_BUTTON}
              variant="secondary"
              onPress={() => openForm()}
            >
              {strings('networks.add_network')}
            </Button>
          ) : undefined
        }
      >
        <AllNetworksRow dismissModal={dismissModal} />
        <List menu={menu} dismissModal={dismissModal} />
      </TitledSheet>
      {menu.overlay}
    </>
  );
}

type ListProps = { menu: NetworkMenu; dismissModal: () => void };

function AllNetworksRow({ dismissModal }: Pick<ListProps, 'dismissModal'>) {
  // Each list and this row call the hook themselves; they agree because the selection comes from
  // the store, not from local state.
  const { areAllNetworksSelected, selectAllPopularNetworks } = useNetworkSelection();
  return (
    <ListItem
      testID={ids.SELECT_ALL_NETWORKS_SECTION_ID}
      avatar={<AvatarIcon iconName="Global" size="md" />}
      title={strings('wallet.all_networks')}
      description={strings('networks.all_networks_description')}
      isSelected={areAllNetworksSelected}
      onPress={() => selectAllPopularNetworks(dismissModal)}
    />
  );
}

function PopularNetworks({ menu, dismissModal }: ListProps) {
  const { networks } = useUsableNetworks({ networkType: NetworkType.Popular });
  const { areAllNetworksSelected, selectPopularNetwork } = useNetworkSelection();
  return (
    <>
      {networks.map((network) => {
        // When all popular networks are selected, the mark belongs to the row for all networks,
        // not to each row here. With three networks enabled that way, each has isSelected true,
        // yet all three rows get false. The test ID is built from this same value, so it follows
        // what the row shows.
        const isSelected = network.isSelected && !areAllNetworksSelected;
        return (
          <NetworkRow
            key={network.id}
            testID={ids.NETWORK_LIST_ITEM(network.caipChainId, isSelected)}
            network={network}
            isSelected={isSelected}
            menu={menu}
            value={<AccountGroupBalancePerChain caipChainId={network.caipChainId} />}
            onPress={() => selectPopularNetwork(network.caipChainId, dismissModal)}
          />
        );
      })}
      <AdditionalNetworks
        testID={ids.ADDITIONAL_NETWORK_SECTION_ID}
        networks={useAdditionalNetworks()}
        onAdd={useAddPopularNetwork()}
      />
    </>
  );
}

function CustomNetworks({ menu, dismissModal }: ListProps) {
  const { selectCustomNetwork } = useNetworkSelection();
  const showsTests = useSelector(selectShowTestNetworks);
  const showsTestBalances = useSelector(selectShowFiatInTestnets);
  // A test network stays listed while it is selected, even when test networks are switched off;
  // otherwise the current choice would vanish from its own list. With the switch off, an
  // unselected test network fails all three conditions and is dropped, while other custom networks
  // pass the last one.
  const networks = useUsableNetworks({ networkType: NetworkType.Custom }).networks.filter(
    (network) => showsTests || network.isSelected || !isTestNetwork(network),
  );
  return (
    <>
      <TestNetworksSwitch />
      {networks.map((network) => (
        <NetworkRow
          key={network.id}
          testID={ids.NETWORK_LIST_ITEM(network.caipChainId, network.isSelected)}
          network={network}
          isSelected={network.isSelected}
          menu={menu}
          value={
            showsTestBalances || !isTestNetwork(network) ? (
              <AccountGroupBalancePerChain caipChainId={network.caipChainId} />
            ) : undefined
          }
          onPress={() => selectCustomNetwork(network.caipChainId, dismissModal)}
        />
      ))}
      {networks.length === 0 ? (
        <Text color={TextColor.TextAlternative} twClassName="pt-12 text-center">
          {strings('networks.no_custom_networks')}
        </Text>
      ) : null}
    </>
  );
}
