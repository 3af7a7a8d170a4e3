import type { QrScanRequest } from '@nembra/qr-keyring';

export type QrKeyringScannerState = {
  isScanning: boolean;
  /** The scan that the keyring is waiting for. */
  pendingScanRequest?: QrScanRequest;
};
