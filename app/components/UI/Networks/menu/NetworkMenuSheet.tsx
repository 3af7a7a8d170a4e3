/*
 * Lists the actions for one network and leaves carrying them out to the callbacks it is given.
 * Choosing an endpoint is offered from two endpoints upwards, and deletion depends on
 * canDeleteNetwork.
 */
import { ActionListItem, type BottomSheetRef } from '@nembra/design-system';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { canDeleteNetwork } from '../changeNetworks';
import { NetworkListModalSelectorsIDs } from '../testIds';

type Action = (chainId: Hex) => void;

export type NetworkMenuSheetProps = {
  network: NetworkConfiguration;
  onEdit: Action;
  onChooseRpc: Action;
  onDelete: Action;
  onClose: () => void;
};

export function NetworkMenuSheet({ network, onEdit, onChooseRpc, onDelete, onClose }: NetworkMenuSheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  // Builds a press handler that closes the sheet and passes the action as the callback of that
  // close. The actions open another sheet, dialog or screen, which should not compete with this
  // one. Nothing happens if the ref is not set.
  const closeAnd = (action: Action) => () => sheet.current?.onCloseBottomSheet(() => action(network.chainId));
  return (
    <TitledSheet ref={sheet} title={network.name} onClose={onClose}>
      <ActionListItem iconName="Edit" label={strings('networks.edit')} onPress={closeAnd(onEdit)} />
      {network.rpcEndpoints.length > 1 ? (
        <ActionListItem iconName="Connect" label={strings('networks.choose_rpc')} onPress={closeAnd(onChooseRpc)} />
      ) : null}
      {canDeleteNetwork(network.chainId) ? (
        <ActionListItem
          testID={NetworkListModalSelectorsIDs.DELETE_NETWORK}
          iconName="Trash"
          isDanger
          label={strings('app_settings.delete')}
          onPress={closeAnd(onDelete)}
        />
      ) : null}
    </TitledSheet>
  );
}
