import { Screen } from '@nembra/design-system';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { camera } from '~/platform/camera';
import { useParams } from '~/util/navigation/navUtils';
import { PasteCode } from './PasteCode';
import { readScannedText } from './readScannedText';
import { useCameraAccess } from './useCameraAccess';
import { ViewfinderFrame } from './ViewfinderFrame';

/** Reads one QR code for the screen that opened it: with the camera, or pasted where there is none. */
export function QRTabSwitcher() {
  const { onScanSuccess, onScanError } = useParams<RouteParams[typeof RouteNames.QR_TAB_SWITCHER]>();
  const { goBack } = useNavigation();
  const isFocused = useIsFocused();
  const { status, request, fail } = useCameraAccess();
  const hasRead = useRef(false);

  function handOver(text: string): void {
    // The camera reports a code with every picture.
    if (hasRead.current) return;
    hasRead.current = true;
    goBack();
    onScanSuccess?.(readScannedText(text), text.trim());
  }

  function reportFailure(message: string): void {
    fail(new Error(message));
    onScanError?.(message);
  }

  if (status === 'asking') return <Screen onClose={goBack} />;
  return (
    <>
      {/* The code may hold a recovery phrase or a key. */}
      <ScreenshotDeterrent />
      {status === 'granted' ? (
        <ViewfinderFrame onClose={goBack}>
          {/* Behind the lock screen nothing is read. */}
          {isFocused ? <camera.CodeViewfinder onCode={handOver} onError={reportFailure} /> : null}
        </ViewfinderFrame>
      ) : (
        <PasteCode reason={status} onAskAgain={request} onCode={handOver} onClose={goBack} />
      )}
    </>
  );
}
