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
/** Refused, odd data, locked, no app: these speak of the Ledger in their first word. */
const PREFIXED: readonly string[] = ['0x6985', '0x6a80', '0x5515', '0x650f'];

/** The device answered with something else than "done". */
export class TransportStatusError extends Error {
  override readonly name = 'TransportStatusError';

  constructor(readonly statusCode: number) {
    super(`Ledger device: status 0x${statusCode.toString(16).padStart(4, '0')}`);
  }
}

/** The line to the device is gone. */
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

/** An error of the device-management kit as the keyring knows it. */
export function translateDmkError(error: unknown): Error {
  const known = getDmkErrorFromTag(error);
  if (known) return createDmkError(known.tag, error);
  // A status word that the kit has no name for lies one level deeper.
  const { originalError } = (error ?? {}) as { originalError?: { errorCode?: unknown } };
  const errorCode = isDeviceExchangeError(error) ? error.errorCode : originalError?.errorCode;
  const isStatusWord = typeof errorCode === 'string' && /^[0-9a-f]{4}$/i.test(errorCode);
  return new TransportStatusError(isStatusWord ? Number.parseInt(errorCode, 16) : INTERNAL_ERROR);
}

/** Whatever failed on the way to the device leaves the keyring as one kind of error. */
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
