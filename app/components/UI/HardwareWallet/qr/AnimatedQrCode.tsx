import { QrCode } from '@nembra/design-system';
import type { QrScanResult } from '@nembra/qr-keyring';
import { UREncoder } from '@nembra/uniform-resources';
import { hexToBytes } from '@noble/hashes/utils';
import { useEffect, useState } from 'react';

/** Few enough bytes for a small screen and a plain camera. */
const FRAGMENT_LENGTH = 150;
const FRAME_MS = 250;

/** Shows a record to a device's camera, in as many codes as it takes, until it is taken away. */
export function AnimatedQrCode({ payload, label, testID }: { payload: QrScanResult; label: string; testID?: string }) {
  const [encoder] = useState(
    () => new UREncoder({ type: payload.type, cbor: hexToBytes(payload.cbor) }, FRAGMENT_LENGTH),
  );
  const [code, setCode] = useState(() => encoder.nextPart());
  useEffect(() => {
    if (encoder.fragmentCount === 1) return undefined;
    const timer = setInterval(() => setCode(encoder.nextPart()), FRAME_MS);
    return () => clearInterval(timer);
  }, [encoder]);
  // Capitals alone make a code of fewer squares.
  return <QrCode value={code.toUpperCase()} accessibilityLabel={label} testID={testID} />;
}
