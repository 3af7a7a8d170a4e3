import { QrCode } from '@nembra/design-system';
import type { QrScanResult } from '@nembra/qr-keyring';
import { UREncoder } from '@nembra/uniform-resources';
import { hexToBytes } from '@noble/hashes/utils';
import { useEffect, useState } from 'react';

/** Bytes per code: small enough for a small screen and a simple camera. */
const FRAGMENT_LENGTH = 150;
const FRAME_MS = 250;

/** Shows data to a device's camera as a repeating sequence of QR codes. */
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
  // Upper-case text gives a QR code with fewer squares.
  return <QrCode value={code.toUpperCase()} accessibilityLabel={label} testID={testID} />;
}
