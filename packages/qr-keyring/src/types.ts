import type { QrScanRequestType } from '@nembra/hardware-wallet-sdk';

/** A record of a QR device: its name, and its CBOR as hexadecimal digits without "0x". */
export type QrScanResult = { type: string; cbor: string };

export type QrSignatureRequest = {
  /** A UUID with hyphens. The answer has to name it. */
  requestId: string;
  /** What the device is shown. */
  payload: QrScanResult;
};

export type QrScanRequest =
  { type: typeof QrScanRequestType.PAIR } | { type: typeof QrScanRequestType.SIGN; request: QrSignatureRequest };

export type AcceptsScan = (result: QrScanResult) => Promise<boolean>;

/** The keyring's way to the camera. */
export type QrKeyringBridge = {
  /**
   * Waits until the device's code has been read. Fails when the person gives up. A host that can go on scanning leaves out
   * what is not accepted.
   */
  requestScan(request: QrScanRequest, accepts?: AcceptsScan): Promise<QrScanResult>;
  /** Fails the request under way, if there is one. */
  rejectPendingScan(error?: Error): void;
};

export type QrPageEntry = { address: string; index: number };

/** A device hands out one key for any number of accounts, or a key for each account. */
export type QrDeviceMode = 'hd' | 'account';
