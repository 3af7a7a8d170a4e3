/*
 * Asks for confirmation and then removes the network, switching to mainnet first if the network is
 * the active EVM one. The successor found while rendering drives the extra warning, the button
 * label and the switch, so the text and the action agree. Success is handed to onDeleted, and
 * failure keeps the dialog open with a message.
 */
import { Button, Dialog, HelpText, useControlWords, useTailwind } from '@nembra/design-system';
import { CHAIN_IDS, type NetworkConfiguration } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { onSetRpcTarget } from '~/core/Networks';
import { strings } from '~/locales/i18n';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { AppLogger } from '~/util/logger';
import { removeNetwork, reportFailedSwitch } from '../changeNetworks';
import { NetworksManagementViewSelectorsIDs as ids } from '../testIds';

export type DeleteNetworkDialogProps = { network: NetworkConfiguration; onCancel: () => void; onDeleted: () => void };

/**
 * Asks before a network is deleted. The active one cannot be deleted, so the dialog also names the network that will
 * replace it.
 */
export function DeleteNetworkDialog({ network: { chainId, name }, onCancel, onDeleted }: DeleteNetworkDialogProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const [hasFailed, setHasFailed] = useState(false);
  const mainnet = useSelector(selectEvmNetworkConfigurationsByChainId)[CHAIN_IDS.MAINNET];
  // Undefined when another network is active, in which case deletion needs no switch.
  const successor = useSelector(selectEvmChainId) === chainId ? mainnet : undefined;

  function confirmRemoveNetwork(): void {
    try {
      // The selection changes at once; waiting would only be for the new network's first answer.
      if (successor) onSetRpcTarget(successor).catch(reportFailedSwitch);
      // Has to come after the switch has been started, because the active network cannot be
      // deleted. The switch is not awaited, so its rejection goes to reportFailedSwitch and not to
      // the catch below.
      removeNetwork(chainId);
      onDeleted();
    } catch (error) {
      AppLogger.error(error, 'A network could not be deleted');
      // onDeleted was not reached or did not finish, so the dialog stays and the user can press
      // again or cancel.
      setHasFailed(true);
    }
  }

  const consequences = [
    strings('networks.delete_description'),
    ...(successor ? [strings('networks.delete_active', { name: successor.name })] : []),
  ];
  return (
    <Dialog
      testID={ids.DELETE_MODAL}
      title={strings('networks.delete_title', { name })}
      description={consequences.join('\n\n')}
      onDismiss={onCancel}
    >
      <View style={tw('gap-3')}>
        {hasFailed ? <HelpText severity="danger">{strings('networks.delete_failed')}</HelpText> : null}
        <Button isFullWidth testID={ids.DELETE_CONFIRM_BUTTON} isDanger onPress={confirmRemoveNetwork}>
          {strings(successor ? 'networks.switch_and_delete' : 'app_settings.delete')}
        </Button>
        <Button isFullWidth testID={ids.DELETE_CANCEL_BUTTON} variant="secondary" onPress={onCancel}>
          {words.cancel}
        </Button>
      </View>
    </Dialog>
  );
}
