import { Screen } from '@nembra/design-system';
import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import type { UniformResource } from '@nembra/uniform-resources';
import { useEffect, useEffectEvent, useState } from 'react';
import { Modal, View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { HelpLinks } from '~/constants/urls';
import { getTitleForErrorCode, type QRHardwareScanError } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { camera } from '~/platform/camera';
import { PasteCode, useCameraAccess, ViewfinderFrame } from '~/screens/QRScanner';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { HwQrScannerSelectorsIDs as ids } from './testIds';
import { useCodeReader } from './useCodeReader';

type HardwareQrScannerProps = {
  purpose: QrScanRequestType;
  isVisible: boolean;
  onSuccess(resource: UniformResource): void;
  /** Handles a wrong code. Without this handler the scanner shows the error and lets the user scan again. */
  onError?(error: QRHardwareScanError): void;
  onCancel(): void;
  /** Runs once the scanner has closed. */
  onHide?(): void;
};

/** Scans a device's QR codes, above the current screen. */
export function HardwareQrScanner({ isVisible, onHide, ...scanner }: HardwareQrScannerProps) {
  // A modal is a separate window and would stay visible above the lock screen.
  const isShown = useSelector(selectIsUnlocked) && isVisible;
  const tellOfEnd = useEffectEvent(() => onHide?.());
  useEffect(() => (isShown ? () => tellOfEnd() : undefined), [isShown]);
  return (
    <Modal visible={isShown} onRequestClose={scanner.onCancel}>
      {isShown ? <Scanner {...scanner} /> : null}
    </Modal>
  );
}

function Scanner({ purpose, onSuccess, onError, onCancel }: Omit<HardwareQrScannerProps, 'isVisible' | 'onHide'>) {
  const [error, setError] = useState<QRHardwareScanError>();
  const { status, request, fail } = useCameraAccess();
  const { progress, onCode, restart } = useCodeReader({ purpose, onSuccess, onError: onError ?? setError });
  const isPairing = purpose === QrScanRequestType.PAIR;

  function tryAgain(): void {
    restart();
    setError(undefined);
  }

  if (error) return <ScanFailed error={error} onTryAgain={tryAgain} onCancel={onCancel} />;
  if (status === 'asking') return <Screen onClose={onCancel} testID={ids.CONTAINER} />;
  if (status !== 'granted') {
    return (
      <PasteCode
        reason={status}
        actionTestID={ids.OPEN_SETTINGS_BUTTON}
        onAskAgain={request}
        onCode={onCode}
        onClose={onCancel}
      />
    );
  }
  return (
    <View style={{ flex: 1 }} testID={ids.CONTAINER}>
      <ViewfinderFrame
        title={strings(isPairing ? 'qr_hardware.scan_accounts' : 'qr_hardware.scan_signature')}
        hint={progress > 0 ? strings('qr_hardware.progress', { progress }) : strings('qr_hardware.scan_hint')}
        hintTestID={ids.STEP_TEXT}
        onClose={onCancel}
      >
        <camera.CodeViewfinder onCode={onCode} onError={(message) => fail(new Error(message))} />
      </ViewfinderFrame>
    </View>
  );
}

type ScanFailedProps = { error: QRHardwareScanError; onTryAgain(): void; onCancel(): void };

function ScanFailed({ error, onTryAgain, onCancel }: ScanFailedProps) {
  const learnMore = () => {
    onCancel();
    openInBrowser(HelpLinks.HARDWARE_WALLETS);
  };
  return (
    <Screen
      testID={ids.CONTAINER}
      footer={
        <>
          <NoticeAction
            label={strings('qr_hardware.learn_more')}
            variant="tertiary"
            onPress={learnMore}
            testID={ids.LEARN_MORE_BUTTON}
          />
          <NoticeAction
            label={strings('controls.cancel')}
            variant="secondary"
            onPress={onCancel}
            testID={ids.CANCEL_BUTTON}
          />
          <NoticeAction label={strings('qr_scanner.try_again')} onPress={onTryAgain} testID={ids.TRY_AGAIN_BUTTON} />
        </>
      }
    >
      <PageTitle title={getTitleForErrorCode(error.code)} description={error.userMessage} />
    </Screen>
  );
}
