import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { getHexEvmChainId, type Hex, KnownCaipNamespace } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useContext, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { ToastContext } from '~/component-library/components/Toast';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import { useParams } from '~/util/navigation/navUtils';
import { AdditionalNetworks, useAdditionalNetworks } from '../add/AdditionalNetworks';
import { useAddPopularNetwork } from '../add/useAddPopularNetwork';
import { activateNetwork, reportFailedSwitch } from '../changeNetworks';
import { matchesSearch } from '../lists/matchesSearch';
import { NetworkRow } from '../lists/NetworkRow';
import { isTestNetwork, TestNetworksSwitch } from '../lists/TestNetworksSwitch';
import { NetworkType, type ProcessedNetwork, useNetworksByCustomNamespace } from '../lists/useNetworksByNamespace';
import { useNetworkMenu } from '../menu/useNetworkMenu';
import { handleShowNetworkActiveToast } from '../networkToasts';
import { NetworkListModalSelectorsIDs as ids } from '../testIds';

export const NETWORK_SELECTOR_SOURCES = { SEND_FLOW: 'SendFlow' } as const;
export const NETWORK_SELECTOR_SOURCE_VALUES = Object.values(NETWORK_SELECTOR_SOURCES);

const namespace = KnownCaipNamespace.Eip155;

/** A sheet for changing the active network. The shown networks stay the same if they include the new one. */
export function NetworkSelector() {
  const navigation = useNavigation<NavigationReference>();
  const { toastRef } = useContext(ToastContext);
  const isSendFlow = useParams<{ source?: string }>().source === NETWORK_SELECTOR_SOURCES.SEND_FLOW;
  const sheet = useRef<BottomSheetRef>(null);
  const [search, setSearch] = useState('');
  const activeChainId = useSelector(selectChainId);
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const showsTests = useSelector(selectShowTestNetworks);
  const found = [
    ...useNetworksByCustomNamespace({ networkType: NetworkType.Popular, namespace }).networks,
    ...useNetworksByCustomNamespace({ networkType: NetworkType.Custom, namespace }).networks,
  ].filter(({ name }) => matchesSearch(name, search));
  const additional = useAdditionalNetworks(search);
  const addPopularNetwork = useAddPopularNetwork();
  const openForm = (chainId?: Hex) =>
    sheet.current?.onCloseBottomSheet(() => navigation.navigate('AddNetwork', { chainId }));
  const menu = useNetworkMenu({ onEdit: openForm });

  const chainIdOf = ({ caipChainId }: ProcessedNetwork) => getHexEvmChainId(caipChainId) as Hex;
  const isActive = (network: ProcessedNetwork) => chainIdOf(network) === activeChainId;

  function onNetworkChange(network: ProcessedNetwork): void {
    const configuration = configurations[chainIdOf(network)];
    sheet.current?.onCloseBottomSheet();
    if (!configuration || isActive(network)) return;
    activateNetwork(configuration).then(
      () => handleShowNetworkActiveToast(isSendFlow, toastRef, network.name, network.imageSource),
      reportFailedSwitch,
    );
  }

  const drawRow = (network: ProcessedNetwork) => (
    <NetworkRow
      key={network.id}
      testID={ids.CUSTOM_NETWORK_CELL(chainIdOf(network))}
      network={network}
      isSelected={isActive(network)}
      menu={isSendFlow && !isTestNetwork(network) ? undefined : menu}
      onPress={() => onNetworkChange(network)}
    />
  );

  return (
    <>
      <TitledSheet
        ref={sheet}
        title={strings('networks.select_network')}
        goBack={navigation.goBack}
        isTall
        scrollTestID={ids.SCROLL}
        top={<SearchTextField value={search} onChangeText={setSearch} placeholder={strings('networks.search')} />}
        footer={
          <Button isFullWidth testID={ids.ADD_BUTTON} variant="secondary" onPress={() => openForm()}>
            {strings('networks.add_network')}
          </Button>
        }
      >
        {found.filter((network) => !isTestNetwork(network)).map(drawRow)}
        <AdditionalNetworks networks={additional} onAdd={addPopularNetwork} />
        {search ? null : <TestNetworksSwitch />}
        <View testID={ids.OTHER_LIST}>
          {found
            .filter((network) => isTestNetwork(network) && (showsTests || search || isActive(network)))
            .map(drawRow)}
        </View>
        {found.length + additional.length === 0 ? (
          <Text color={TextColor.TextAlternative} twClassName="pt-12 text-center">
            {strings('networks.no_match')}
          </Text>
        ) : null}
      </TitledSheet>
      {menu.overlay}
    </>
  );
}
