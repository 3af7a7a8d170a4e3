import type { QrScanRequest } from '@nembra/qr-keyring';

export const SCAN_REQUESTED = 'QR_KEYRING_SCANNER/SCAN_REQUESTED';
export const SCAN_COMPLETED = 'QR_KEYRING_SCANNER/SCAN_COMPLETED';

/** The keyring of QR devices waits for a code. */
export const scanRequested = (request: QrScanRequest) => ({ type: SCAN_REQUESTED, request }) as const;
/** It waits no more, whatever came of it. */
export const scanCompleted = () => ({ type: SCAN_COMPLETED }) as const;
