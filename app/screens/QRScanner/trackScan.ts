import { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import type { QRType } from './getQRType';

export const ScanResult = {
  COMPLETED: 'completed',
  DEEPLINK_HANDLED: 'deeplink_handled',
  URL_NAVIGATION_CONFIRMED: 'url_navigation_confirmed',
  UNRECOGNIZED_QR_CODE: 'unrecognized_qr_code',
  INVALID_ADDRESS_FORMAT: 'invalid_address_format',
  URL_NAVIGATION_CANCELLED: 'url_navigation_cancelled',
  ADDRESS_TYPE_NOT_SUPPORTED: 'address_type_not_supported',
  WALLET_LOCKED: 'wallet_locked',
} as const;
export type ScanResult = (typeof ScanResult)[keyof typeof ScanResult];

export const QRScannerEventProperties = {
  SCAN_SUCCESS: 'scan_success',
  QR_TYPE: 'qr_type',
  SCAN_RESULT: 'scan_result',
} as const;

const SUCCESSES: readonly ScanResult[] = [
  ScanResult.COMPLETED,
  ScanResult.DEEPLINK_HANDLED,
  ScanResult.URL_NAVIGATION_CONFIRMED,
];

/** Tracks the type of a code and the outcome, never its text. */
export function trackScan(type: QRType, result: ScanResult): void {
  const properties = {
    [QRScannerEventProperties.SCAN_SUCCESS]: SUCCESSES.includes(result),
    [QRScannerEventProperties.QR_TYPE]: type,
    [QRScannerEventProperties.SCAN_RESULT]: result,
  };
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.QR_SCANNED).addProperties(properties).build(),
  );
}
