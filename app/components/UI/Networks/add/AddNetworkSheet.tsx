/*
 * Asks the user to approve a network, stores it, and then either switches to it or offers the
 * switch in the same sheet. `added` tells the two steps apart and selects the title, texts, test
 * ids and the action of the main button. Both actions run through `attempt`, which keeps
 * `progress` and the error text up to date. The outcome reaches the caller only when the sheet
 * closes, through `isAccepted`.
 */
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  HelpText,
  Text,
  TextColor,
  useControlWords,
} from '@nembra/design-system';
import type { NetworkConfiguration } from '@nembra/primitives';
import { useRef, useState } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useSafeChains } from '~/hooks/useSafeChains';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { suppressNetworkAddedToast } from '../networkToasts';
import { NetworkApprovalBottomSheetSelectorsIDs as ids, NetworkAddedBottomSheetSelectorsIDs } from '../testIds';
import {
  addNetworkWithoutSwitching,
  switchToAddedNetwork,
  trackCustomNetworkAdded,
  trackPopularNetworkAdded,
} from './addNetwork';
import type { NetworkToApprove } from './NetworkToApprove';
import { NetworkVerificationInfo } from './NetworkVerificationInfo';

export type AddNetworkSheetProps = {
  network: NetworkToApprove;
  /** True for a network from the wallet's own list. Any other is checked against the public list. */
  showPopularNetworkModal?: boolean;
  /** Without it, the user is asked after the network has been added. */
  autoSwitchNetwork?: boolean;
  onClose: () => void;
  /** Called after `onClose`, when the network has been added. */
  onAccept?: () => void;
};

/** Shows a network for approval and adds it. The sheet fills its parent. */
export function AddNetworkSheet({
  network,
  showPopularNetworkModal = false,
  autoSwitchNetwork = false,
  onClose,
  onAccept,
}: AddNetworkSheetProps) {
  const words = useControlWords();
  const sheet = useRef<BottomSheetRef>(null);
  const { safeChains } = useSafeChains();
  const [added, setAdded] = useState<NetworkConfiguration>();
  const [progress, setProgress] = useState<'idle' | 'working' | 'failed'>('idle');
  // A ref, since the close handler must see the new value even if no render has happened since it
  // was set.
  const isAccepted = useRef(false);
  const isWorking = progress === 'working';
  const close = () => sheet.current?.onCloseBottomSheet();

  // Catches every failure of `work`, so a failed step leaves the sheet open and the button can be
  // pressed again. If the switch fails after `added` was set, the next press repeats only the
  // switch.
  async function attempt(work: () => Promise<void>): Promise<void> {
    setProgress('working');
    try {
      await work();
      setProgress('idle');
    } catch (error) {
      AppLogger.error(error, 'A network could not be added');
      setProgress('failed');
    }
  }

  // `isAccepted` has to be set before closing, or the close handler would skip `onAccept`. A
  // failed switch reaches neither line.
  async function switchTo(configuration: NetworkConfiguration): Promise<void> {
    await switchToAddedNetwork(configuration, network.rpcUrl);
    isAccepted.current = true;
    close();
  }

  // When the sheet itself reports the addition, the toast is suppressed before the network is
  // added, and allowed again if adding fails. Tracking waits until the network is stored, so a
  // refused one is not counted.
  async function handleApprove(): Promise<void> {
    const allowToast = autoSwitchNetwork ? undefined : suppressNetworkAddedToast(network.chainId);
    const stored = await addNetworkWithoutSwitching(network).catch((error) => {
      allowToast?.();
      throw error;
    });
    if (showPopularNetworkModal) trackPopularNetworkAdded(network);
    else trackCustomNetworkAdded(network, safeChains);
    // `added` stays unset here, so the question about switching does not appear and the sheet
    // closes after the switch.
    if (autoSwitchNetwork) return switchTo(stored);
    // From here on the network counts as accepted, even if the user closes the sheet without
    // switching.
    isAccepted.current = true;
    setAdded(stored);
  }

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={strings(added ? 'networks.new_network' : 'networks.add_network')}
      isInteractable={!isWorking}
      onClose={() => {
        // Cancelling before approval leaves `isAccepted` false, so only `onClose` runs.
        onClose();
        if (isAccepted.current) onAccept?.();
      }}
      footer={
        <>
          {progress === 'failed' ? (
            <HelpText severity="danger">{strings(added ? 'networks.switch_failed' : 'networks.add_failed')}</HelpText>
          ) : null}
          <ButtonRow>
            <Button
              isFullWidth
              testID={added ? NetworkAddedBottomSheetSelectorsIDs.CLOSE_NETWORK_BUTTON : ids.CANCEL_BUTTON}
              variant="secondary"
              isDisabled={isWorking}
              onPress={close}
            >
              {added ? words.close : words.cancel}
            </Button>
            <Button
              isFullWidth
              testID={added ? NetworkAddedBottomSheetSelectorsIDs.SWITCH_NETWORK_BUTTON : ids.APPROVE_BUTTON}
              isLoading={isWorking}
              onPress={() => attempt(added ? () => switchTo(added) : handleApprove)}
            >
              {strings(added ? 'networks.switch_network' : 'networks.add')}
            </Button>
          </ButtonRow>
        </>
      }
    >
      {added ? (
        <Text color={TextColor.TextAlternative}>{strings('networks.network_added', { name: added.name })}</Text>
      ) : (
        <NetworkVerificationInfo network={network} safeChains={safeChains} isChecking={!showPopularNetworkModal} />
      )}
    </TitledSheet>
  );
}
