export { createAdapter, isDmkEnabled } from './adapters/createAdapter';
export { NonHardwareAdapter } from './adapters/NonHardwareAdapter';
export type { HardwareWalletAdapter, HardwareWalletAdapterOptions, HardwareWalletDevice } from './adapters/types';
export { createHardwareWalletError, isUserCancellation } from './errors/createHardwareWalletError';
export {
  getHardwareWalletName,
  getIconColorForErrorCode,
  getIconForErrorCode,
  getMessageForErrorCode,
  getRecoveryActionForErrorCode,
  getTitleForErrorCode,
  RecoveryAction,
} from './errors/extensions';
export {
  DEFAULT_SCAN_TIMEOUT_MS,
  extractStatusCode,
  hasTransientBleMessage,
  isDeviceLockedError,
  isDisconnectError,
  isEthAppNotOpenError,
  isTransientBleError,
  LEDGER_OPERATION_TIMEOUT_MS,
  LedgerCommunicationErrors,
  MAX_DISCONNECT_RETRIES,
  REQUIRED_APP_NAME,
  RETRY_DELAY_MS,
  SESSION_LOST_DMK_TAGS,
  VERIFICATION_DERIVATION_PATH,
  withLedgerTimeout,
} from './errors/ledger';
export { parseErrorByType } from './errors/parseErrorByType';
export {
  buildQrHardwareWalletErrorAnalyticsProperties,
  createQRHardwareScanError,
  isQRHardwareScanError,
  isSameScanError,
  QRHardwareScanError,
  type QRHardwareScanErrorMetadata,
  type QRHardwareScanErrorOptions,
  QRHardwareScanErrorType,
} from './errors/qrScanErrors';
export { executeHardwareWalletOperation, type HardwareWalletOperationRequest } from './executeHardwareWalletOperation';
export { getConnectedDevicesCount } from './getConnectedDevicesCount';
export { getDeviceIdForAddress, getWalletTypeOfKeyring } from './getDeviceIdForAddress';
export { HardwareWalletProvider, useHardwareWallet } from './HardwareWalletProvider';
export { ledgerKeyringBuilder, ledgerKeyringV2Builder } from './ledger/builders';
export { getLedgerPathLabel, LEDGER_PATHS, LedgerPageOperation, sanitizeDeviceName } from './ledger/constants';
export {
  forgetLedger,
  getDeviceId,
  getLedgerAccountsByOperation,
  getLedgerPath,
  type LedgerAccount,
  setLedgerPath,
  unlockLedgerWalletAccount,
  withLedgerKeyring,
} from './ledger/ledgerService';
export { mayAwaitSigner } from './mayAwaitSigner';
export { hardwareWalletSession } from './session';
export { signWithDevice } from './signWithDevice';
export { skipHardwareWalletErrorIfReplacementSubmitted } from './skipHardwareWalletErrorIfReplacementSubmitted';
export type { HardwareWalletConnectionState, HardwareWalletContextValue, HardwareWalletOperations } from './types';
