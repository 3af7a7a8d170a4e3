import type { QrScanRequestType } from '@nembra/hardware-wallet-sdk';

/** A record from a QR device: its type, and its CBOR as hex without "0x". */
export type QrScanResult = { type: string; cbor: string };

export type QrSignatureRequest = {
  /** A UUID with hyphens. The response must contain it. */
  requestId: string;
  /** The record that is shown to the device. */
  payload: QrScanResult;
};

export type QrScanRequest =
  { type: typeof QrScanRequestType.PAIR } | { type: typeof QrScanRequestType.SIGN; request: QrSignatureRequest };

export type AcceptsScan = (result: QrScanResult) => Promise<boolean>;

/** The keyring's access to the camera. */
export type QrKeyringBridge = {
  /**
   * Resolves when the device's code has been scanned, and rejects when the user cancels. If the app can continue
   * scanning, it ignores codes that are not accepted.
   */
  requestScan(request: QrScanRequest, accepts?: AcceptsScan): Promise<QrScanResult>;
  /** Rejects the open request, if there is one. */
  rejectPendingScan(error?: Error): void;
};

export type QrPageEntry = { address: string; index: number };

/** `hd`: one key for any number of accounts. `account`: a key for each account. */
export type QrDeviceMode = 'hd' | 'account';
