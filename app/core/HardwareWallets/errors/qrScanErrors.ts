import {
  ErrorCode,
  findErrorMapping,
  HardwareWalletError,
  HardwareWalletType,
  type QrScanRequestType,
} from '@nembra/hardware-wallet-sdk';
import { MOBILE_ERROR_EXTENSIONS } from './extensions';

export const QRHardwareScanErrorType = {
  NonURQrScanned: 'non_ur_qr_scanned',
  WrongURType: 'wrong_ur_type',
  URDecodeError: 'ur_decode_error',
  ScanException: 'scan_exception',
} as const;
export type QRHardwareScanErrorType = (typeof QRHardwareScanErrorType)[keyof typeof QRHardwareScanErrorType];

export type QRHardwareScanErrorMetadata = {
  qrHardwareScanErrorType: QRHardwareScanErrorType;
  qrScanPurpose: QrScanRequestType;
  isUrFormat: boolean;
  receivedUrType?: string;
};

export class QRHardwareScanError extends HardwareWalletError<QRHardwareScanErrorMetadata> {
  override readonly name = 'QRHardwareScanError';
}

export type QRHardwareScanErrorOptions = {
  errorType: QRHardwareScanErrorType;
  purpose: QrScanRequestType;
  technicalMessage?: string;
  receivedUrType?: string;
  isUrFormat: boolean;
};

export function createQRHardwareScanError({
  errorType,
  purpose,
  technicalMessage,
  receivedUrType,
  isUrFormat,
}: QRHardwareScanErrorOptions): QRHardwareScanError {
  const { code, severity, category, message } = findErrorMapping(ErrorCode.QrScanFailed)!;
  return new QRHardwareScanError(technicalMessage || message, {
    code,
    severity,
    category,
    userMessage: MOBILE_ERROR_EXTENSIONS[code].getLocalizedMessage(HardwareWalletType.Qr),
    metadata: {
      qrHardwareScanErrorType: errorType,
      qrScanPurpose: purpose,
      isUrFormat,
      ...(receivedUrType !== undefined && { receivedUrType }),
    },
  });
}

export function isQRHardwareScanError(value: unknown): value is QRHardwareScanError {
  return value instanceof QRHardwareScanError;
}

/** The camera reports the same code with every frame. */
export function isSameScanError(previous: QRHardwareScanError | undefined, next: QRHardwareScanError): boolean {
  if (!previous || previous.message !== next.message) return false;
  const fields = ['qrHardwareScanErrorType', 'isUrFormat', 'receivedUrType'] as const;
  return fields.every((field) => previous.metadata[field] === next.metadata[field]);
}

/** The analytics properties of a failed scan: its kind, never its content. */
export function buildQrHardwareWalletErrorAnalyticsProperties({
  error,
  error_category,
  is_ur_format,
  received_ur_type,
}: {
  error: string;
  error_category?: QRHardwareScanErrorType;
  is_ur_format: boolean;
  received_ur_type?: string;
}) {
  return {
    error,
    is_ur_format,
    ...(error_category && { error_category }),
    ...(error_category === QRHardwareScanErrorType.WrongURType && { received_ur_type: received_ur_type ?? '' }),
  };
}
