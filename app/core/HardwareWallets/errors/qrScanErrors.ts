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
