import {
  Category,
  ErrorCode,
  findErrorMapping,
  HardwareWalletError,
  type HardwareWalletType,
  Severity,
} from '@nembra/hardware-wallet-sdk';
import { MOBILE_ERROR_EXTENSIONS } from './extensions';

export function createHardwareWalletError(
  code: ErrorCode,
  walletType?: HardwareWalletType,
  message?: string,
  options: { metadata?: Record<string, unknown>; cause?: unknown } = {},
): HardwareWalletError {
  const mapping = findErrorMapping(code);
  const own = MOBILE_ERROR_EXTENSIONS[code];
  const fallback = MOBILE_ERROR_EXTENSIONS[ErrorCode.Unknown];
  return new HardwareWalletError(message || mapping?.message || 'Unknown error', {
    code,
    severity: mapping?.severity ?? Severity.Warning,
    category: mapping?.category ?? Category.Unknown,
    userMessage: own?.getLocalizedMessage(walletType) || mapping?.message || fallback.getLocalizedMessage(walletType),
    metadata: { ...options.metadata, walletType, recoveryAction: (own ?? fallback).recoveryAction },
    cause: options.cause,
  });
}

/** Whether the user has cancelled, so that no error has to be shown. */
export function isUserCancellation(error: unknown): boolean {
  return (
    HardwareWalletError.isHardwareWalletError(error) &&
    (error.code === ErrorCode.UserRejected || error.code === ErrorCode.UserCancelled)
  );
}
