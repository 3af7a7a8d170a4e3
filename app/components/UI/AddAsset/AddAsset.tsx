import { ActionListItem, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AddNetworkSheet, NetworkListBottomSheet, toNetworkToApprove } from '~/components/UI/Networks';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectEvmChainId } from '~/selectors/networkController';
import type { PopularNetwork } from '~/util/networks';
import type { AddAssetWay } from './AddAssetFrame';
import { AddCustomToken } from './custom/AddCustomToken';
import { SearchTokenAutocomplete } from './search/SearchTokenAutocomplete';
import { selectImportNetworks, selectSearchNetworks } from './selectImportNetworks';
import { ImportTokenViewSelectorsIDs } from './testIds';

/** Adds tokens to the selected account's list, by search or by contract address. */
export function AddAsset() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const networks = useSelector(selectImportNetworks);
  const searchNetworks = useSelector(selectSearchNetworks);
  const activeChainId = useSelector(selectEvmChainId);
  const [way, setWay] = useState<AddAssetWay>('search');
  const [chainId, setChainId] = useState<string>();
  const [isChoosing, setChoosing] = useState(false);
  const [toApprove, setToApprove] = useState<PopularNetwork>();

  const chosen = searchNetworks.find((network) => network.chainId === chainId);
  // A contract address is valid on one network only.
  const formNetwork =
    networks.find((network) => network.chainId === chainId) ??
    networks.find((network) => network.chainId === activeChainId) ??
    networks[0]!;
  const isSearch = way === 'search';
  const shared = { way, onChangeWay: setWay, onChooseNetwork: () => setChoosing(true) };
  const chooseAll = () => {
    setChainId(undefined);
    setChoosing(false);
  };

  return (
    <View style={tw('flex-1')} testID={ImportTokenViewSelectorsIDs.CONTAINER}>
      {/* Both tabs stay mounted, so that switching between them keeps the typed text and the selection. */}
      <View style={tw(isSearch ? 'flex-1' : 'hidden')}>
        <SearchTokenAutocomplete {...shared} network={chosen} />
      </View>
      <View style={tw(isSearch ? 'hidden' : 'flex-1')}>
        <AddCustomToken {...shared} network={formNetwork} onAddNetwork={() => setToApprove(formNetwork.missing)} />
      </View>
      {isChoosing ? (
        <NetworkListBottomSheet
          networks={isSearch ? searchNetworks : networks}
          selectedChainId={isSearch ? chainId : formNetwork.chainId}
          onSelect={setChainId}
          onClose={() => setChoosing(false)}
          header={
            isSearch ? (
              <ActionListItem
                iconName="Global"
                label={strings('wallet.all_networks')}
                isSelected={!chosen}
                onPress={chooseAll}
              />
            ) : null
          }
          footer={
            <ActionListItem
              iconName="Add"
              label={strings('add_asset.other_network')}
              onPress={() => navigate('AddNetwork')}
            />
          }
        />
      ) : null}
      {toApprove ? (
        <AddNetworkSheet
          network={toNetworkToApprove(toApprove)}
          showPopularNetworkModal
          onClose={() => setToApprove(undefined)}
        />
      ) : null}
    </View>
  );
}
