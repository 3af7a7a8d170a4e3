/*
 * Holds the lookup tables that turn device status words, connection problems, kit error tags and
 * message texts into error codes. Three of the tables carry complete mappings with severity,
 * category and message, and are flattened into one list that `findErrorMapping` searches by code.
 * The tag table and the message patterns yield a code alone, and the remaining fields come from
 * that search. A code used there therefore needs an entry in one of the three tables to get a
 * message of its own.
 */
import { Category, ErrorCode, type ErrorMapping, Severity } from './types';

/**
 * Entries that leave out the severity count as errors; the ones that name it here lower it to a
 * warning.
 */
const entry = (code: ErrorCode, category: Category, message: string, severity: Severity = Severity.Err) => ({
  code,
  category,
  message,
  severity,
});

/**
 * Shared by two status words, so their text and severity can't drift apart. The tag
 * `RefusedByUserDAError` reaches the same entry through its code.
 */
const refused = entry(
  ErrorCode.UserRejected,
  Category.UserAction,
  'The request was refused on the device',
  Severity.Warning,
);
const locked = entry(ErrorCode.AuthenticationDeviceLocked, Category.Authentication, 'The device is locked');
const appClosed = entry(ErrorCode.DeviceStateEthAppClosed, Category.DeviceState, 'The Ethereum app is not open');
const invalid = entry(ErrorCode.DeviceInvalidRequest, Category.Protocol, 'The device did not take the data');

/**
 * The status with which the Ethereum app refuses contract data while blind signing is off, and any other invalid
 * data.
 */
export const DATA_REFUSED_STATUS = '0x6a80';

/** By the status word of the device's response. */
export const LEDGER_ERROR_MAPPINGS: Readonly<Record<string, ErrorMapping>> = {
  '0x6985': refused,
  '0x5501': refused,
  '0x5515': locked,
  '0x6b0c': locked,
  '0x6982': locked,
  '0x650f': appClosed,
  '0x6511': appClosed,
  '0x6d00': appClosed,
  '0x6d02': appClosed,
  '0x6e00': appClosed,
  '0x6e01': appClosed,
  '0x6807': entry(ErrorCode.DeviceMissingCapability, Category.Configuration, 'The Ethereum app is not installed'),
  [DATA_REFUSED_STATUS]: invalid,
  '0x6700': invalid,
  '0x6b00': invalid,
  '0x6f00': entry(ErrorCode.Unknown, Category.Unknown, 'The device reported an internal error'),
};

export const BLE_ERROR_MAPPINGS: Readonly<Record<string, ErrorMapping>> = {
  connectionFailed: entry(
    ErrorCode.BluetoothConnectionFailed,
    Category.Connection,
    'The connection over Bluetooth failed',
  ),
  disabled: entry(ErrorCode.BluetoothDisabled, Category.Connection, 'Bluetooth is off', Severity.Warning),
  permissionDenied: entry(
    ErrorCode.PermissionBluetoothDenied,
    Category.Configuration,
    'The permission to use Bluetooth is missing',
    Severity.Warning,
  ),
  disconnected: entry(ErrorCode.DeviceDisconnected, Category.Connection, 'The device went away'),
  notFound: entry(ErrorCode.DeviceNotFound, Category.Connection, 'No device was found', Severity.Warning),
};

/**
 * Two of these entries also serve kit errors: `SendApduTimeoutError` gets its text from
 * `unresponsive`, and `AlreadySendingApduError` from `confirmationRequired`.
 */
export const MOBILE_ERROR_MAPPINGS: Readonly<Record<string, ErrorMapping>> = {
  cancelled: entry(
    ErrorCode.UserCancelled,
    Category.UserAction,
    'The request was cancelled in the app',
    Severity.Warning,
  ),
  confirmationRequired: entry(
    ErrorCode.UserConfirmationRequired,
    Category.UserAction,
    'The device still waits for an answer to an earlier request',
    Severity.Warning,
  ),
  unresponsive: entry(ErrorCode.DeviceUnresponsive, Category.Connection, 'The device did not answer'),
  mismatch: entry(
    ErrorCode.DeviceMismatch,
    Category.DeviceState,
    'The account does not belong to the connected device',
  ),
  blindSigning: entry(
    ErrorCode.DeviceStateBlindSignNotSupported,
    Category.DeviceState,
    'Blind signing is off in the Ethereum app',
  ),
  onlyV4: entry(
    ErrorCode.DeviceStateOnlyV4Supported,
    Category.Protocol,
    'The device signs typed data of version 4 only',
  ),
  cameraDenied: entry(
    ErrorCode.PermissionCameraDenied,
    Category.Configuration,
    'The permission to use the camera is missing',
    Severity.Warning,
  ),
  qrScan: entry(ErrorCode.QrScanFailed, Category.Protocol, 'The scanned code is not the awaited one', Severity.Warning),
};

/** By the tag of the device-management kit's error. */
export const DMK_ERROR_TAGS: Readonly<Record<string, ErrorCode>> = {
  RefusedByUserDAError: ErrorCode.UserRejected,
  DeviceLockedError: ErrorCode.AuthenticationDeviceLocked,
  DeviceSessionNotFound: ErrorCode.DeviceDisconnected,
  DeviceDisconnectedWhileSendingError: ErrorCode.DeviceDisconnected,
  DeviceDisconnectedBeforeSendingApdu: ErrorCode.DeviceDisconnected,
  DisconnectError: ErrorCode.DeviceDisconnected,
  ReconnectionFailedError: ErrorCode.DeviceDisconnected,
  UnknownDeviceError: ErrorCode.DeviceNotFound,
  NoAccessibleDeviceError: ErrorCode.DeviceNotFound,
  ConnectionOpeningError: ErrorCode.BluetoothConnectionFailed,
  OpeningConnectionError: ErrorCode.BluetoothConnectionFailed,
  PairingRefusedError: ErrorCode.BluetoothConnectionFailed,
  PeerRemovedPairingError: ErrorCode.BluetoothConnectionFailed,
  BleTransportNotSupportedError: ErrorCode.BluetoothConnectionFailed,
  BlePoweredOff: ErrorCode.BluetoothDisabled,
  BlePermissionsNotGranted: ErrorCode.PermissionBluetoothDenied,
  SendApduTimeoutError: ErrorCode.DeviceUnresponsive,
  AlreadySendingApduError: ErrorCode.UserConfirmationRequired,
  UnsupportedApplicationDAError: ErrorCode.DeviceMissingCapability,
};

export type MessagePattern = {
  /** Text in lower case that the error message contains. */
  patterns: readonly string[];
  code: ErrorCode;
  condition?: (message: string) => boolean;
};

/** Identifies errors without a code or tag by their message. The first matching entry applies. */
export const DMK_MESSAGE_PATTERNS: readonly MessagePattern[] = [
  { patterns: ['blind sign', 'contract data'], code: ErrorCode.DeviceStateBlindSignNotSupported },
  {
    patterns: ['rejected', 'denied by the user', 'refused'],
    code: ErrorCode.UserRejected,
    // Words such as `rejected` also occur in other failures, so the text must name the user or the
    // device and must not mention a connection. `user rejected the request` passes, while `the
    // device refused the connection` doesn't. The check expects lower case, like the patterns.
    condition: (message) => /user|device/.test(message) && !message.includes('connection'),
  },
  {
    patterns: ['locked'],
    code: ErrorCode.AuthenticationDeviceLocked,
    // `unlocked` contains `locked`, so `device must be unlocked` would otherwise match. Requiring
    // `device` leaves out texts such as `account is locked`.
    condition: (message) => message.includes('device') && !message.includes('unlocked'),
  },
  { patterns: ['device disconnected', 'disconnected device', 'session not found'], code: ErrorCode.DeviceDisconnected },
];

/**
 * Follows the order of the tables and of their entries. Codes that occur more than once, such as
 * `DeviceInvalidRequest` under three status words, refer to the same entry object, so it makes no
 * difference which one is found.
 */
const MAPPINGS: readonly ErrorMapping[] = [LEDGER_ERROR_MAPPINGS, BLE_ERROR_MAPPINGS, MOBILE_ERROR_MAPPINGS].flatMap(
  (table) => Object.values(table),
);

export function findErrorMapping(code: ErrorCode): ErrorMapping | undefined {
  // Returns the shared table object itself, so callers must copy it, for example with a spread,
  // before they change a field.
  return MAPPINGS.find((mapping) => mapping.code === code);
}
