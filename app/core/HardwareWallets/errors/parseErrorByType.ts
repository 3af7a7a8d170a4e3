import {
  DATA_REFUSED_STATUS,
  DMK_MESSAGE_PATTERNS,
  ErrorCode,
  getDmkErrorFromTag,
  HardwareWalletError,
  type HardwareWalletType,
  LEDGER_ERROR_MAPPINGS,
  type MessagePattern,
} from '@nembra/hardware-wallet-sdk';
import { createHardwareWalletError } from './createHardwareWalletError';
import { extractStatusCode, type LedgerCommunicationErrors } from './ledger';

const ERROR_CODES: ReadonlySet<unknown> = new Set(Object.values(ErrorCode));

const BY_COMMUNICATION_ERROR: Readonly<Record<LedgerCommunicationErrors, ErrorCode>> = {
  LedgerDisconnected: ErrorCode.DeviceDisconnected,
  LedgerHasPendingConfirmation: ErrorCode.UserConfirmationRequired,
  EthAppNotOpen: ErrorCode.DeviceStateEthAppClosed,
  FailedToOpenApp: ErrorCode.DeviceStateEthAppClosed,
  FailedToCloseApp: ErrorCode.DeviceStateEthAppClosed,
  UserRefusedConfirmation: ErrorCode.UserRejected,
  AppIsNotInstalled: ErrorCode.DeviceMissingCapability,
  LedgerIsLocked: ErrorCode.AuthenticationDeviceLocked,
  BlindSignError: ErrorCode.DeviceStateBlindSignNotSupported,
  DeviceUnresponsive: ErrorCode.DeviceUnresponsive,
  UnknownError: ErrorCode.Unknown,
  NotSupported: ErrorCode.Unknown,
};

export const ERROR_NAME_MAPPINGS: Readonly<Record<string, ErrorCode>> = {
  DisconnectedDevice: ErrorCode.DeviceDisconnected,
  DisconnectedDeviceDuringOperation: ErrorCode.DeviceDisconnected,
  DeviceDisconnectedError: ErrorCode.DeviceDisconnected,
  LedgerTimeoutError: ErrorCode.DeviceUnresponsive,
  LockedDeviceError: ErrorCode.AuthenticationDeviceLocked,
  TransportRaceCondition: ErrorCode.UserConfirmationRequired,
  PairingFailed: ErrorCode.BluetoothConnectionFailed,
  PeerRemovedPairing: ErrorCode.BluetoothConnectionFailed,
  CantOpenDevice: ErrorCode.BluetoothConnectionFailed,
  BluetoothRequired: ErrorCode.BluetoothDisabled,
  CameraPermissionDenied: ErrorCode.PermissionCameraDenied,
};

const MESSAGE_PATTERNS: readonly MessagePattern[] = [
  { patterns: ['does not belong to the connected device'], code: ErrorCode.DeviceMismatch },
  { patterns: ['bluetooth is powered off', 'bluetooth is off'], code: ErrorCode.BluetoothDisabled },
  { patterns: ['connection lost', 'gatt', 'ble error', 'bluetooth'], code: ErrorCode.BluetoothConnectionFailed },
  { patterns: ['disconnected'], code: ErrorCode.DeviceDisconnected },
  { patterns: ['timed out', 'timeout'], code: ErrorCode.DeviceUnresponsive },
];

type ErrorLike = { message: string; name?: unknown };

/** Converts any error of a device, its transport or its kit to a `HardwareWalletError`. */
export function parseErrorByType(error: unknown, walletType?: HardwareWalletType): HardwareWalletError {
  if (HardwareWalletError.isHardwareWalletError(error)) return error;
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  if (typeof error === 'object' && isErrorCode(code)) {
    const better = code === ErrorCode.Unknown && isErrorLike(error) && parseErrorByMessage(error, walletType);
    return better || createHardwareWalletError(code, walletType, typeof message === 'string' ? message : undefined);
  }
  const communicationError = typeof error === 'string' ? error : code;
  if (typeof communicationError === 'string' && Object.hasOwn(BY_COMMUNICATION_ERROR, communicationError)) {
    return createHardwareWalletError(
      BY_COMMUNICATION_ERROR[communicationError as LedgerCommunicationErrors],
      walletType,
    );
  }
  const known = parseErrorByName(error, walletType);
  if (known) return known;
  if (!isErrorLike(error)) {
    const text = typeof error === 'string' ? error : 'An unexpected error occurred';
    return createHardwareWalletError(ErrorCode.Unknown, walletType, text);
  }
  return (
    parseErrorByMessage(error, walletType) ??
    createHardwareWalletError(ErrorCode.Unknown, walletType, error.message, { cause: error })
  );
}

export function parseLedgerStatusCode(
  statusCode: number,
  walletType?: HardwareWalletType,
  cause?: unknown,
): HardwareWalletError {
  const hexCode = `0x${statusCode.toString(16)}`;
  const options = { cause, metadata: { statusCode, hexCode } };
  if (!Object.hasOwn(LEDGER_ERROR_MAPPINGS, hexCode)) {
    const message = `Unknown Ledger error (status: ${hexCode})`;
    return createHardwareWalletError(ErrorCode.Unknown, walletType, message, options);
  }
  const isBlindSigning = hexCode === DATA_REFUSED_STATUS && /blind sign|contract data/i.test(messageOf(cause));
  const code = isBlindSigning ? ErrorCode.DeviceStateBlindSignNotSupported : LEDGER_ERROR_MAPPINGS[hexCode]!.code;
  return createHardwareWalletError(code, walletType, undefined, options);
}

function parseErrorByName(error: unknown, walletType?: HardwareWalletType): HardwareWalletError | undefined {
  if (typeof error !== 'object' || error === null) return undefined;
  const { name } = error as { name?: unknown };
  // An error of the kit is also an Error object whose name is just "Error".
  if (typeof name !== 'string' || '_tag' in error) return parseDmkError(error, walletType);
  if (name === 'TransportStatusError') {
    const statusCode = extractStatusCode(error);
    return statusCode === undefined ? undefined : parseLedgerStatusCode(statusCode, walletType, error);
  }
  if (!Object.hasOwn(ERROR_NAME_MAPPINGS, name)) return undefined;
  return createHardwareWalletError(ERROR_NAME_MAPPINGS[name]!, walletType, undefined, {
    metadata: { errorName: name },
    cause: isErrorLike(error) ? error : undefined,
  });
}

function parseDmkError(error: object, walletType?: HardwareWalletType): HardwareWalletError | undefined {
  const known = getDmkErrorFromTag(error);
  if (known) {
    const options = { metadata: { errorName: known.tag }, cause: error };
    return createHardwareWalletError(known.code, walletType, undefined, options);
  }
  const { errorCode } = error as { errorCode?: unknown };
  if (typeof errorCode !== 'string' || !/^[0-9a-f]{4}$/i.test(errorCode)) return undefined;
  return parseLedgerStatusCode(Number.parseInt(errorCode, 16), walletType, error);
}

function parseErrorByMessage(error: ErrorLike, walletType?: HardwareWalletType): HardwareWalletError | undefined {
  const message = error.message.toLowerCase();
  const isBleError = String(error.name).toLowerCase() === 'bleerror' || message.includes('bleerror');
  const code = isBleError
    ? ErrorCode.BluetoothConnectionFailed
    : [...DMK_MESSAGE_PATTERNS, ...MESSAGE_PATTERNS].find(
        ({ patterns, condition }) =>
          patterns.some((pattern) => message.includes(pattern)) && (condition?.(message) ?? true),
      )?.code;
  return code && createHardwareWalletError(code, walletType, error.message, { cause: error });
}

function isErrorCode(value: unknown): value is ErrorCode {
  return ERROR_CODES.has(value);
}

function isErrorLike(value: unknown): value is ErrorLike {
  return typeof (value as ErrorLike | null | undefined)?.message === 'string';
}

function messageOf(value: unknown): string {
  return isErrorLike(value) ? value.message : '';
}
