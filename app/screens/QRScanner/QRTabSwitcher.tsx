import { Screen } from '@nembra/design-system';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { camera } from '~/platform/camera';
import { useParams } from '~/util/navigation/navUtils';
import { QRTabSwitcherScreens } from './navigationDetails';
import { PasteCode } from './PasteCode';
import { readScannedText } from './readScannedText';
import { TabSwitch } from './TabSwitch';
import { useCameraAccess } from './useCameraAccess';
import { ViewfinderFrame } from './ViewfinderFrame';

type Params = RouteParams[typeof RouteNames.QR_TAB_SWITCHER];

/**
 * The scanner, with a second tab for the user's own codes. That tab is passed in, because the account screens also use
 * the scanner.
 */
export function QRTabSwitcher({ receiveTab }: { receiveTab?: ReactNode }) {
  const { initialScreen = QRTabSwitcherScreens.Scanner, disableTabber } = useParams<Params>();
  const [screen, setScreen] = useState(initialScreen);
  const hasTabs = receiveTab !== undefined && !disableTabber;
  return (
    <View style={{ flex: 1 }}>
      {screen === QRTabSwitcherScreens.Receive ? receiveTab : <Scanner hasTabs={hasTabs} />}
      {hasTabs ? <TabSwitch selected={screen} onSelect={setScreen} /> : null}
    </View>
  );
}

/** Reads one QR code for the screen that opened it: with the camera, or pasted if there is none. */
function Scanner({ hasTabs }: { hasTabs: boolean }) {
  const { onScanSuccess, onScanError, check } = useParams<Params>();
  const { goBack } = useNavigation();
  const isFocused = useIsFocused();
  const { status, request, fail } = useCameraAccess();
  const hasRead = useRef(false);
  const [hint, setHint] = useState<string>();

  function handOver(text: string): void {
    // The camera reports the code again with every frame.
    if (hasRead.current) return;
    const verdict = check?.(text.trim());
    setHint(verdict?.hint);
    if (verdict && !verdict.isAccepted) return;
    hasRead.current = true;
    setTimeout(() => {
      goBack();
      onScanSuccess?.(readScannedText(text), text.trim());
    }, verdict?.delayMs ?? 0);
  }

  function reportFailure(message: string): void {
    fail(new Error(message));
    onScanError?.(message);
  }

  if (status === 'asking') return <Screen onClose={goBack} />;
  return (
    <>
      {/* The code may contain a recovery phrase or a private key. */}
      <ScreenshotDeterrent />
      {status === 'granted' ? (
        <ViewfinderFrame hint={hint} onClose={goBack}>
          {/* The camera is off while the lock screen covers it. */}
          {isFocused ? <camera.CodeViewfinder onCode={handOver} onError={reportFailure} /> : null}
        </ViewfinderFrame>
      ) : (
        <PasteCode
          hasTabs={hasTabs}
          hint={hint}
          reason={status}
          onAskAgain={request}
          onCode={handOver}
          onClose={goBack}
        />
      )}
    </>
  );
}
