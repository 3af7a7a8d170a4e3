import {
  AvatarNetwork,
  type BottomSheetRef,
  Button,
  ButtonIcon,
  ListItem,
  SectionHeader,
  Text,
  TextColor,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { updatePermittedChains } from '~/core/Permissions';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { caipChainIdToHex } from '~/util/networks';
import {
  NetworkNonPemittedBottomSheetSelectorsIDs as ids,
  PermittedNetworksInfoSheetTestIds as infoIds,
} from './testIds';
import type { ConnectableNetwork } from './useConnectables';
import type { useConnection } from './useConnection';

type Props = {
  origin: string;
  site: string;
  connection: Pick<ReturnType<typeof useConnection>, 'permittedNetworks' | 'otherNetworks' | 'siteNetwork'>;
  onEditPermissions: () => void;
  onClose: () => void;
};

/** Selects a site's active network. The wallet's own network and those of other sites do not change. */
export function SiteNetworkSheet({ origin, site, connection, onEditPermissions, onClose }: Props) {
  const { permittedNetworks, otherNetworks, siteNetwork } = connection;
  const sheet = useRef<BottomSheetRef>(null);
  const [view, setView] = useState<'choice' | 'info' | ConnectableNetwork>('choice');
  const close = () => sheet.current?.onCloseBottomSheet();
  const showChoice = () => setView('choice');

  function choose(network: ConnectableNetwork): void {
    try {
      if (!permittedNetworks.includes(network)) updatePermittedChains(origin, [network.caipChainId]);
      moveSite(origin, network);
      close();
    } catch (error) {
      AppLogger.error(error, 'The network of a site could not be changed');
      toast({ title: strings('permissions.update_failed'), severity: 'danger' });
    }
  }

  if (view === 'info') {
    return (
      <TitledSheet
        ref={sheet}
        title={strings('permissions.permitted_networks')}
        onBack={showChoice}
        onClose={onClose}
        testID={infoIds.CONTAINER}
        footer={
          <Button isFullWidth onPress={showChoice} testID={infoIds.GOT_IT_BUTTON}>
            {strings('permissions.got_it')}
          </Button>
        }
      >
        <Text color={TextColor.TextAlternative} testID={infoIds.DESCRIPTION_CONTAINER}>
          {strings('permissions.permitted_networks_description')}
        </Text>
      </TitledSheet>
    );
  }
  if (view !== 'choice') {
    const { name } = view;
    return (
      <TitledSheet
        ref={sheet}
        title={strings('permissions.title_add_network_permission')}
        onBack={showChoice}
        onClose={onClose}
        footer={
          <>
            <Button isFullWidth testID={ids.ADD_THIS_NETWORK_BUTTON} onPress={() => choose(view)}>
              {strings('permissions.add_this_network', { network: name })}
            </Button>
            <Button
              variant="secondary"
              isFullWidth
              onPress={showChoice}
              testID={ids.CHOOSE_FROM_PERMITTED_NETWORKS_BUTTON}
            >
              {strings('permissions.choose_from_permitted_networks')}
            </Button>
            <Button variant="tertiary" isFullWidth onPress={onEditPermissions} testID={ids.EDIT_PERMISSIONS_BUTTON}>
              {strings('permissions.edit_permissions')}
            </Button>
          </>
        }
      >
        <Text color={TextColor.TextAlternative}>
          {strings('permissions.non_permitted_network_description', { site, network: name })}
        </Text>
      </TitledSheet>
    );
  }
  return (
    <TitledSheet ref={sheet} title={strings('permissions.network_title')} onClose={onClose} isTall>
      <PermittedHeader onInfo={() => setView('info')} />
      {permittedNetworks.map((network) => (
        <NetworkRow
          key={network.caipChainId}
          network={network}
          isSelected={network.caipChainId === siteNetwork?.caipChainId}
          onPress={() => choose(network)}
        />
      ))}
      {otherNetworks.length > 0 ? <SectionHeader title={strings('permissions.other_networks')} /> : null}
      {otherNetworks.map((network) => (
        <NetworkRow key={network.caipChainId} network={network} isSelected={false} onPress={() => setView(network)} />
      ))}
    </TitledSheet>
  );
}

function PermittedHeader({ onInfo }: { onInfo: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-between')}>
      <SectionHeader title={strings('permissions.permitted_networks')} twClassName="shrink" />
      <ButtonIcon iconName="Info" accessibilityLabel={strings('permissions.permitted_networks')} onPress={onInfo} />
    </View>
  );
}

type NetworkRowProps = { network: ConnectableNetwork; isSelected: boolean; onPress: () => void };

function NetworkRow({ network: { name, imageSource }, isSelected, onPress }: NetworkRowProps) {
  return (
    <ListItem
      avatar={<AvatarNetwork name={name} src={imageSource} size="lg" />}
      title={name}
      isSelected={isSelected}
      onPress={onPress}
    />
  );
}

function moveSite(origin: string, { caipChainId }: ConnectableNetwork): void {
  const { NetworkController, SelectedNetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(caipChainIdToHex(caipChainId));
  SelectedNetworkController.setNetworkClientIdForDomain(origin, networkClientId);
  SelectedNetworkController.setActiveDappNetwork(networkClientId);
}
