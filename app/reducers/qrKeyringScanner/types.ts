import type { QrScanRequest } from '@nembra/qr-keyring';

export type QrKeyringScannerState = {
  isScanning: boolean;
  /** What the keyring waits for. */
  pendingScanRequest?: QrScanRequest;
};
