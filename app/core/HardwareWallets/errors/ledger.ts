export const REQUIRED_APP_NAME = 'Ethereum';
/** This account's address is read to check that the app is open and the device unlocked. */
export const VERIFICATION_DERIVATION_PATH = "44'/60'/0'/0/0";
export const LEDGER_OPERATION_TIMEOUT_MS = 10_000;
export const DEFAULT_SCAN_TIMEOUT_MS = 30_000;
export const MAX_DISCONNECT_RETRIES = 3;
export const RETRY_DELAY_MS = 2000;
export const DEVICE_LOCKED_STATUS_CODE = 0x6b0c;

export const LedgerCommunicationErrors = {
  LedgerDisconnected: 'LedgerDisconnected',
  LedgerHasPendingConfirmation: 'LedgerHasPendingConfirmation',
  EthAppNotOpen: 'EthAppNotOpen',
  FailedToOpenApp: 'FailedToOpenApp',
  FailedToCloseApp: 'FailedToCloseApp',
  UserRefusedConfirmation: 'UserRefusedConfirmation',
  AppIsNotInstalled: 'AppIsNotInstalled',
  LedgerIsLocked: 'LedgerIsLocked',
  BlindSignError: 'BlindSignError',
  DeviceUnresponsive: 'DeviceUnresponsive',
  UnknownError: 'UnknownError',
  NotSupported: 'NotSupported',
} as const;
export type LedgerCommunicationErrors = (typeof LedgerCommunicationErrors)[keyof typeof LedgerCommunicationErrors];

export const DISCONNECT_ERROR_NAMES: readonly string[] = [
  'DisconnectedDevice',
  'DisconnectedDeviceDuringOperation',
  'DeviceDisconnectedError',
];

/** After these errors the kit's session is gone. */
export const SESSION_LOST_DMK_TAGS: readonly string[] = [
  'DeviceSessionNotFound',
  'DeviceDisconnectedWhileSendingError',
  'DeviceDisconnectedBeforeSendingApdu',
];
export const TRANSIENT_DMK_TAGS: readonly string[] = [...SESSION_LOST_DMK_TAGS, 'ConnectionOpeningError'];
export const TRANSIENT_BLE_ERROR_NAMES: readonly string[] = [
  ...DISCONNECT_ERROR_NAMES,
  'PairingFailed',
  'PeerRemovedPairing',
  'BleError',
];
const TRANSIENT_PHRASES = [
  'disconnected',
  'connection lost',
  'gatt',
  'ble error',
  'bluetooth connection',
  'bluetooth transfer',
];

type ErrorLike = { name?: unknown; message?: unknown; _tag?: unknown; originalError?: unknown; statusCode?: unknown };

const fieldsOf = (value: unknown): ErrorLike => (typeof value === 'object' && value !== null ? value : {});

export function isDisconnectError(error: unknown): boolean {
  const { name } = fieldsOf(error);
  return typeof name === 'string' && DISCONNECT_ERROR_NAMES.includes(name);
}

export function isEthAppNotOpenError(error: unknown): boolean {
  const status = extractStatusCode(error);
  if (status !== undefined) return [0x650f, 0x6511, 0x6d00, 0x6d02, 0x6e00, 0x6e01].includes(status);
  const text = typeof error === 'string' ? error : (error as { code?: unknown } | null | undefined)?.code;
  return text === LedgerCommunicationErrors.EthAppNotOpen || text === 'hardware-wallet/device-state-eth-app-closed';
}

/** Returns the status word of an error, from a field or from its text. */
export function extractStatusCode(error: unknown): number | undefined {
  if (!error) return undefined;
  const { statusCode, message } = fieldsOf(error);
  if (typeof statusCode === 'number') return statusCode;
  const [, digits] = /0x([0-9a-f]{4})(?![0-9a-f])/i.exec(String(message ?? error)) ?? [];
  return digits === undefined ? undefined : Number.parseInt(digits, 16);
}

export function isDeviceLockedError(error: unknown): boolean {
  const { name, message } = fieldsOf(error);
  if (name === 'TransportStatusError') return extractStatusCode(error) === DEVICE_LOCKED_STATUS_CODE;
  return typeof message === 'string' && message.includes('Locked device');
}

export function hasTransientBleMessage(message: string): boolean {
  const lowerCased = message.toLowerCase();
  return TRANSIENT_PHRASES.some((phrase) => lowerCased.includes(phrase));
}

/** Whether a retry may succeed. */
export function isTransientBleError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  const { _tag, originalError, message } = fieldsOf(error);
  if (typeof _tag === 'string' && TRANSIENT_DMK_TAGS.includes(_tag)) return true;
  const { name } = fieldsOf(originalError);
  if (typeof name === 'string' && TRANSIENT_BLE_ERROR_NAMES.includes(name)) return true;
  return hasTransientBleMessage(typeof message === 'string' ? message : '');
}

/** `operation` continues after the time-out: `cleanup` has to end it, and quickly, because the caller waits for it. */
export async function withLedgerTimeout<Result>(
  operation: Promise<Result>,
  timeoutMs: number,
  message: string,
  cleanup?: () => unknown,
): Promise<Result> {
  const late = Object.assign(new Error(message), { name: 'LedgerTimeoutError' });
  let isLate = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeUp = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => {
      isLate = true;
      reject(late);
    }, timeoutMs);
  });
  try {
    return await Promise.race([operation, timeUp]);
  } finally {
    clearTimeout(timer);
    if (isLate)
      await Promise.resolve()
        .then(cleanup)
        .catch(() => undefined);
  }
}
