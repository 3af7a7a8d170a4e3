import { Button, Spinner, Text, TextColor, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { ErrorCode, HardwareWalletType, QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { readSignature } from '@nembra/qr-keyring';
import type { UniformResource } from '@nembra/uniform-resources';
import { bytesToHex } from '@noble/hashes/utils';
import { useEffect, useEffectEvent, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { Engine } from '~/core/Engine';
import { getMessageForErrorCode } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { ConfirmationInfoComponentIDs } from '~/screens/Confirmations';
import { CancelButton, SheetPage } from '../sheet/pieces';
import { trackHardwareEvent } from '../trackHardwareEvent';
import { AnimatedQrCode } from './AnimatedQrCode';
import { HardwareQrScanner } from './HardwareQrScanner';
import { QRHardwareContextProvider, useQRHardwareContext } from './QRHardwareContext';
import { QrSigningSelectorsIDs as ids } from './testIds';
import { useQrScanErrorForwarding } from './useQrScanErrorForwarding';

const LARGEST_CODE = 300;

type QrSigningInfoProps = {
  onCancel(): void;
  /** Starts with the scanner open, to scan again after a wrong code. */
  opensScanner?: boolean;
  onQrScannerOpened?(): void;
};

/** Shows the signing request as QR codes, and scans the device's answer. */
export function QrSigningInfo({ opensScanner, ...props }: QrSigningInfoProps) {
  return (
    <QRHardwareContextProvider opensScanner={opensScanner}>
      <Signing {...props} />
    </QRHardwareContextProvider>
  );
}

function Signing({ onCancel, onQrScannerOpened }: QrSigningInfoProps) {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  // Enlarged buttons leave little height, and no device can read a part of a code.
  const maxWidth = useIsTextEnlarged() ? Math.min(LARGEST_CODE, height * 0.35) : LARGEST_CODE;
  const [error, setError] = useState<string>();
  const { pendingScanRequest, isScannerVisible, setScannerVisible, isRequestCompleted, setRequestCompleted } =
    useQRHardwareContext();
  const hideScanner = () => setScannerVisible(false);
  const { onQRHardwareScanError, handleScannerModalHide } = useQrScanErrorForwarding({ hideScanner });
  const request = pendingScanRequest?.type === QrScanRequestType.SIGN ? pendingScanRequest.request : undefined;

  const noteOpened = useEffectEvent(() => onQrScannerOpened?.());
  useEffect(() => {
    if (isScannerVisible) noteOpened();
  }, [isScannerVisible]);

  async function takeAnswer({ type, cbor }: UniformResource): Promise<void> {
    hideScanner();
    const answer = { type, cbor: bytesToHex(cbor) };
    if (request && readRequestId(answer) === request.requestId) {
      setError(undefined);
      // The answer of a wrong device does not end the request: the right one can still answer.
      if (await Engine.getQrKeyringScanner().resolvePendingScan(answer)) setRequestCompleted();
      else setError(getMessageForErrorCode(ErrorCode.DeviceMismatch, HardwareWalletType.Qr));
      return;
    }
    trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ERROR, {
      error: 'received signature request id is not matched with origin request',
    });
    setError(strings('transaction.mismatched_qr_request_id'));
  }

  return (
    <>
      <SheetPage
        // The code comes first: below the words, a short screen would cut it off, and no device could read it.
        picture={
          <View
            testID={ConfirmationInfoComponentIDs.QR_INFO}
            style={[tw('w-full items-center justify-center self-center'), { maxWidth, aspectRatio: 1 }]}
          >
            {request && !isRequestCompleted ? (
              <AnimatedQrCode
                key={request.requestId}
                payload={request.payload}
                label={strings('qr_hardware.sign_code')}
                testID={ids.CODE}
              />
            ) : (
              <Spinner />
            )}
          </View>
        }
        title={strings('qr_hardware.sign_title')}
        description={strings('qr_hardware.sign_description')}
        buttons={[
          <CancelButton key="cancel" onPress={onCancel} />,
          <Button
            key="scan"
            size="lg"
            isFullWidth
            isDisabled={!request || isRequestCompleted}
            onPress={() => setScannerVisible(true)}
            testID={ids.SCAN_BUTTON}
          >
            {strings('qr_hardware.scan')}
          </Button>,
        ]}
      >
        {error ? (
          <Text color={TextColor.ErrorDefault} accessibilityRole="alert" twClassName="mt-4">
            {error}
          </Text>
        ) : null}
      </SheetPage>
      <HardwareQrScanner
        purpose={QrScanRequestType.SIGN}
        isVisible={isScannerVisible}
        onSuccess={takeAnswer}
        onError={onQRHardwareScanError}
        onCancel={hideScanner}
        onHide={handleScannerModalHide}
      />
    </>
  );
}

function readRequestId(answer: Parameters<typeof readSignature>[0]): string | undefined {
  try {
    return readSignature(answer).requestId;
  } catch {
    return undefined;
  }
}
