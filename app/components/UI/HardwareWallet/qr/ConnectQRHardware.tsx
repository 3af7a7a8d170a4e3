import { BannerAlert, Screen, TextButton } from '@nembra/design-system';
import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { KeyringTypes } from '@nembra/keyring-controller';
import { bytesToHex } from '@noble/hashes/utils';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { HelpLinks } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { getQrKeyringScanner, giveUpPairing } from '~/core/QrKeyring';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { AccountSelector } from '../AccountSelector';
import { ConnectSteps } from '../ConnectSteps';
import { trackHardwareEvent } from '../trackHardwareEvent';
import { HardwareQrScanner } from './HardwareQrScanner';
import { ConnectQRHardwareSelectorsIDs as ids } from './testIds';
import { type QRHardwareAwareness, withQRHardwareAwareness } from './useQRHardwareAwareness';
import { useQrDevice } from './useQrDevice';

/** Connects a QR device and adds its accounts to the wallet. */
export const ConnectQRHardware = withQRHardwareAwareness(function ConnectQRHardware({
  isSyncingQRHardware,
}: QRHardwareAwareness) {
  const { goBack } = useNavigation();
  const device = useQrDevice();
  // While it waits for a scan, the keyring holds its lock. Cancel the wait when this screen closes.
  useEffect(() => giveUpPairing, []);
  return (
    <>
      {device.accounts ? (
        <AccountSelector
          keyringType={KeyringTypes.qr}
          accounts={device.accounts}
          error={device.error}
          isBusy={device.isBusy}
          onPrevious={device.accounts[0]?.index ? device.showPrevious : undefined}
          onNext={device.showNext}
          onUnlock={(chosen) => device.unlock(chosen.map(({ index }) => index))}
          onForget={device.forget}
          onClose={goBack}
        >
          {device.earlierDevice ? (
            <BannerAlert
              description={strings('qr_hardware.accounts.earlier_device', { device: device.earlierDevice })}
              twClassName="mb-4"
            />
          ) : null}
        </AccountSelector>
      ) : (
        <Instructions error={device.error} isBusy={device.isBusy} onContinue={device.connect} onClose={goBack} />
      )}
      <HardwareQrScanner
        purpose={QrScanRequestType.PAIR}
        isVisible={isSyncingQRHardware}
        onSuccess={({ type, cbor }) => getQrKeyringScanner().resolvePendingScan({ type, cbor: bytesToHex(cbor) })}
        onCancel={giveUpPairing}
      />
    </>
  );
});

type InstructionsProps = { error: string | undefined; isBusy: boolean; onContinue(): void; onClose(): void };

const STEPS = ['qr_hardware.step_unlock', 'qr_hardware.step_show', 'qr_hardware.step_scan'] as const;

function Instructions({ error, isBusy, onContinue, onClose }: InstructionsProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const learnMore = () => {
    trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_MARKETING, { device_type: 'QR Hardware' });
    navigate(...createWebviewNavDetails({ url: HelpLinks.HARDWARE_WALLETS, title: strings('qr_hardware.learn_more') }));
  };
  return (
    <Screen
      onBack={onClose}
      testID={ids.CONTAINER}
      footer={
        <NoticeAction
          label={strings('qr_scanner.use')}
          isLoading={isBusy}
          onPress={onContinue}
          testID={ids.CONTINUE_BUTTON}
        />
      }
    >
      <PageTitle
        title={strings('qr_hardware.connect_title')}
        description={strings('qr_hardware.connect_description')}
        titleTestID={ids.HEADER}
      />
      <ConnectSteps steps={STEPS} error={error} />
      <TextButton onPress={learnMore}>{strings('qr_hardware.learn_more')}</TextButton>
    </Screen>
  );
}
