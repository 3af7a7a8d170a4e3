import type { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { type UniformResource, URDecoder } from '@nembra/uniform-resources';
import { useCallback, useEffectEvent, useRef, useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { isSameScanError, type QRHardwareScanError } from '~/core/HardwareWallets';
import { getQrHardwareScanErrorAnalyticsProperties } from '../analytics/values';
import { trackHardwareEvent } from '../trackHardwareEvent';
import { readScannedCode } from './readScannedCode';

type CodeReaderOptions = {
  purpose: QrScanRequestType;
  onSuccess(resource: UniformResource): void;
  onError(error: QRHardwareScanError): void;
};

/** Assembles the scanned codes. After a result or an error it ignores further codes until `restart`. */
export function useCodeReader({ purpose, onSuccess, onError }: CodeReaderOptions) {
  const decoder = useRef(new URDecoder());
  const isFinished = useRef(false);
  const lastError = useRef<QRHardwareScanError>(undefined);
  const [progress, setProgress] = useState(0);

  const read = useEffectEvent((scanned: string) => {
    // Pasted text may contain all parts at once.
    for (const text of scanned.split(/\s+(?=ur:)/i)) {
      if (isFinished.current || !text) return;
      const reading = readScannedCode(decoder.current, text, purpose);
      if (reading.progress !== undefined) setProgress(reading.progress);
      if (!reading.resource && !reading.error) continue;
      isFinished.current = true;
      if (reading.resource) onSuccess(reading.resource);
      if (reading.error) report(reading.error);
    }
  });

  function report(error: QRHardwareScanError): void {
    if (!isSameScanError(lastError.current, error)) {
      trackHardwareEvent(KestlyticsEvents.HARDWARE_WALLET_ERROR, getQrHardwareScanErrorAnalyticsProperties(error));
    }
    lastError.current = error;
    onError(error);
  }

  const onCode = useCallback((scanned: string) => read(scanned), []);
  const restart = useCallback(() => {
    decoder.current = new URDecoder();
    isFinished.current = false;
    setProgress(0);
  }, []);
  return { progress, onCode, restart };
}
