/** Accounts whose keys stay on a device that signs by QR codes. */

export { QrKeyringDeferredPromiseBridge, QrKeyringScannerBridge } from './bridges';
export { QR_KEYRING_TYPE, QrKeyring } from './QrKeyring';
export { QrKeyringV2 } from './QrKeyringV2';
/** Parse the records of devices. Both functions throw for invalid data. */
export { QrRecordType, readDevice, readSignature } from './records';
export type {
  QrDeviceMode,
  QrKeyringBridge,
  QrPageEntry,
  QrScanRequest,
  QrScanResult,
  QrSignatureRequest,
} from './types';
