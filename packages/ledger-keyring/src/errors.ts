import {
  Category,
  createDmkError,
  createKeyringStateError,
  createLedgerError,
  ErrorCode,
  getDmkErrorFromTag,
  HardwareWalletError,
  isKnownLedgerError,
  Severity,
} from '@nembra/hardware-wallet-sdk';

const INTERNAL_ERROR = 0x6f00;
const PREFIX = 'Ledger: ';
/** Rejected, invalid data, locked, no app: the messages of these errors begin with "Ledger". */
const PREFIXED: readonly string[] = ['0x6985', '0x6a80', '0x5515', '0x650f'];

/** The device answered with an error status. */
export class TransportStatusError extends Error {
  override readonly name = 'TransportStatusError';

  constructor(readonly statusCode: number) {
    super(`Ledger device: status 0x${statusCode.toString(16).padStart(4, '0')}`);
  }
}

export class DisconnectedDevice extends Error {
  override readonly name = 'DisconnectedDevice';

  constructor(message = 'Ledger device disconnected') {
    super(message);
  }
}

export function interrupted(): HardwareWalletError {
  return createKeyringStateError(ErrorCode.UserCancelled);
}

export type DeviceExchangeError = { _tag: unknown; errorCode: unknown };

export function isDeviceExchangeError(value: unknown): value is DeviceExchangeError {
  return typeof value === 'object' && value !== null && '_tag' in value && 'errorCode' in value;
}

/** Converts an error of the device-management kit to an error that the keyring handles. */
export function translateDmkError(error: unknown): Error {
  const known = getDmkErrorFromTag(error);
  if (known) return createDmkError(known.tag, error);
  // A status word that the kit does not know is nested one level deeper.
  const { originalError } = (error ?? {}) as { originalError?: { errorCode?: unknown } };
  const errorCode = isDeviceExchangeError(error) ? error.errorCode : originalError?.errorCode;
  const isStatusWord = typeof errorCode === 'string' && /^[0-9a-f]{4}$/i.test(errorCode);
  return new TransportStatusError(isStatusWord ? Number.parseInt(errorCode, 16) : INTERNAL_ERROR);
}

/** Converts any error of the connection to a `HardwareWalletError`. */
export function handleLedgerTransportError(cause: unknown, userMessage: string): never {
  if (HardwareWalletError.isHardwareWalletError(cause)) throw cause;
  const { name, statusCode, message } = (cause ?? {}) as Partial<TransportStatusError>;
  const statusWord =
    name === 'TransportStatusError' && typeof statusCode === 'number' ? `0x${statusCode.toString(16)}` : '';
  if (!isKnownLedgerError(statusWord)) throw unknownError(cause instanceof Error ? message! : userMessage, cause);
  const error = createLedgerError(statusWord, cause);
  if (PREFIXED.includes(statusWord) && !error.message.startsWith(PREFIX)) error.message = PREFIX + error.message;
  throw error;
}

function unknownError(message: string, cause: unknown): HardwareWalletError {
  const { Unknown: category } = Category;
  return new HardwareWalletError(message, {
    code: ErrorCode.Unknown,
    severity: Severity.Err,
    category,
    userMessage: message,
    cause,
  });
}
