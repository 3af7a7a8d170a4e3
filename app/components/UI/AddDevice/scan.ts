import { correctedNow } from '@nembra/controller-host';
import { parseQrSyncConnectionRequest, parseQrSyncScanPayloadJson } from '@nembra/qr-sync-controller';
import { isMwpDeeplink } from '~/constants/deeplinks';
import { strings, type TextKey } from '~/locales/i18n';

/** What the scanner says about the current code. */
export const AddDeviceScannerUiState = {
  Searching: 'searching',
  Detected: 'detected',
  InvalidQr: 'invalid_qr',
  ExpiredQr: 'expired_qr',
  ConnectionFailed: 'connection_failed',
} as const;
export type AddDeviceScannerUiState = (typeof AddDeviceScannerUiState)[keyof typeof AddDeviceScannerUiState];

/** Lets the user see that the code was recognised. */
export const ADD_DEVICE_QR_DETECTED_DELAY_MS = 400;

const HINTS: Record<AddDeviceScannerUiState, TextKey> = {
  searching: 'app_settings.add_device.scanner_searching',
  detected: 'app_settings.add_device.scanner_detected',
  invalid_qr: 'app_settings.add_device.scanner_invalid',
  expired_qr: 'app_settings.add_device.scanner_expired',
  connection_failed: 'app_settings.add_device.connection_failed',
};
const STATES = {
  valid: AddDeviceScannerUiState.Detected,
  expired: AddDeviceScannerUiState.ExpiredQr,
  invalid: AddDeviceScannerUiState.InvalidQr,
} as const;

export const describeScannerState = (state: AddDeviceScannerUiState) => strings(HINTS[state]);

export function classifyAddDeviceScanContent(text: string): keyof typeof STATES {
  if (!isMwpDeeplink(text)) return 'invalid';
  try {
    parseQrSyncConnectionRequest(text);
    return 'valid';
  } catch {
    return isExpired(text) ? 'expired' : 'invalid';
  }
}

/** Checks each scanned code. */
export function checkAddDeviceCode(text: string) {
  const verdict = classifyAddDeviceScanContent(text);
  const hint = describeScannerState(STATES[verdict]);
  return { hint, isAccepted: verdict === 'valid', delayMs: ADD_DEVICE_QR_DETECTED_DELAY_MS };
}

function isExpired(text: string): boolean {
  try {
    const { expiresAt } = parseQrSyncScanPayloadJson(text) as { expiresAt?: unknown };
    return typeof expiresAt === 'number' && expiresAt <= correctedNow();
  } catch {
    return false;
  }
}
