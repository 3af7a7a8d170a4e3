import type { QrScanRequest } from '@nembra/qr-keyring';

export const SCAN_REQUESTED = 'QR_KEYRING_SCANNER/SCAN_REQUESTED';
export const SCAN_COMPLETED = 'QR_KEYRING_SCANNER/SCAN_COMPLETED';

/** The keyring of QR devices requests a scan. */
export const scanRequested = (request: QrScanRequest) => ({ type: SCAN_REQUESTED, request }) as const;
/** The scan has ended, successful or not. */
export const scanCompleted = () => ({ type: SCAN_COMPLETED }) as const;
