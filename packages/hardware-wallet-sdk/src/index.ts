/** Converts the errors of all hardware wallets and their libraries to one form. */

export {
  createDmkError,
  createKeyringStateError,
  createLedgerError,
  getDmkErrorFromTag,
  isKnownLedgerError,
} from './constructors';
export { HardwareWalletError, type HardwareWalletErrorOptions } from './HardwareWalletError';
export {
  BLE_ERROR_MAPPINGS,
  DATA_REFUSED_STATUS,
  DMK_ERROR_TAGS,
  DMK_MESSAGE_PATTERNS,
  findErrorMapping,
  LEDGER_ERROR_MAPPINGS,
  type MessagePattern,
  MOBILE_ERROR_MAPPINGS,
} from './mappings';
export {
  Category,
  ConnectionStatus,
  DeviceEvent,
  type DeviceEventPayload,
  ErrorCode,
  type ErrorMapping,
  HardwareWalletType,
  QrScanRequestType,
  Severity,
} from './types';
