import { Button, ButtonIcon, HelpText, Screen, useTailwind } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { useParams } from '~/util/navigation/navUtils';
import type { PopularNetwork } from '~/util/networks';
import { AdditionalNetworks, useAdditionalNetworks } from '../add/AdditionalNetworks';
import { AddNetworkSheet } from '../add/AddNetworkSheet';
import { toNetworkToApprove } from '../add/NetworkToApprove';
import { activateNetwork, canDeleteNetwork, reportFailedSwitch } from '../changeNetworks';
import { DeleteNetworkDialog } from '../menu/DeleteNetworkDialog';
import { NetworkDetailsViewSelectorsIDs as ids } from '../testIds';
import { BlockExplorerModals } from './BlockExplorerModals';
import { ChainIdInfoModal } from './ChainIdInfoModal';
import { BlockExplorerField, NetworkChainSymbolFields, NetworkNameField, RpcUrlField } from './NetworkFields';
import { RpcEndpointModals } from './RpcEndpointModals';
import { useNetworkForm } from './useNetworkForm';

/** Adds a custom network or, given a chain id, edits a stored one. */
export function NetworkDetailsView() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationReference>();
  const { chainId } = useParams<{ chainId?: Hex }>();
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const isActive = useSelector(selectChainId) === chainId;
  // Kept in state, so that the screen does not change while it closes after a deletion.
  const [stored] = useState(chainId && configurations[chainId]);
  const [open, setOpen] = useState<'rpc' | 'explorer' | 'chainId' | 'delete'>();
  const [proposed, setProposed] = useState<PopularNetwork>();
  const additional = useAdditionalNetworks();
  const { form, change, validation, save, isSaving, saveError, onUrlSheetMutationCommitted } = useNetworkForm({
    stored,
    onSaved: navigation.goBack,
  });
  const close = () => setOpen(undefined);
  const field = { form, onChange: change, validation, isStored: stored !== undefined };
  const sheet = { form, onCommit: onUrlSheetMutationCommitted, onClose: close };

  function switchToNetwork(): void {
    const present = chainId && configurations[chainId];
    if (present) activateNetwork(present).catch(reportFailedSwitch);
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        onBack={navigation.goBack}
        headerEndAccessory={
          stored && canDeleteNetwork(stored.chainId) ? (
            <ButtonIcon
              testID={ids.REMOVE_NETWORK_BUTTON}
              iconName="Trash"
              accessibilityLabel={strings('app_settings.delete')}
              onPress={() => setOpen('delete')}
            />
          ) : undefined
        }
        footer={
          <>
            {saveError ? <HelpText severity="danger">{saveError}</HelpText> : null}
            {stored && !isActive ? (
              <Button isFullWidth testID={ids.USE_THIS_NETWORK_BUTTON} variant="secondary" onPress={switchToNetwork}>
                {strings('networks.use_this_network')}
              </Button>
            ) : null}
            <Button
              isFullWidth
              testID={ids.ADD_CUSTOM_NETWORK_BUTTON}
              isDisabled={!validation.canSave}
              isLoading={isSaving}
              onPress={save}
            >
              {strings('app_settings.network_save')}
            </Button>
          </>
        }
      >
        <PageTitle title={strings(stored ? 'networks.edit' : 'networks.add_network')} />
        <View testID={ids.CUSTOM_NETWORKS_CONTAINER} style={tw('gap-5 pb-2')}>
          <NetworkNameField {...field} />
          <RpcUrlField {...field} onOpenList={() => setOpen('rpc')} />
          <NetworkChainSymbolFields {...field} onExplain={() => setOpen('chainId')} />
          <BlockExplorerField {...field} onOpenList={() => setOpen('explorer')} />
        </View>
        {stored ? null : (
          <AdditionalNetworks testID={ids.POPULAR_NETWORKS_CONTAINER} networks={additional} onAdd={setProposed} />
        )}
      </Screen>
      {open === 'rpc' ? <RpcEndpointModals {...sheet} /> : null}
      {open === 'explorer' ? <BlockExplorerModals {...sheet} /> : null}
      {open === 'chainId' ? <ChainIdInfoModal onClose={close} /> : null}
      {open === 'delete' && stored ? (
        <DeleteNetworkDialog network={stored} onCancel={close} onDeleted={navigation.goBack} />
      ) : null}
      {proposed ? (
        <AddNetworkSheet
          network={toNetworkToApprove(proposed)}
          showPopularNetworkModal
          onClose={() => setProposed(undefined)}
          onAccept={navigation.goBack}
        />
      ) : null}
    </View>
  );
}
