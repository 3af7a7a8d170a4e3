import {
  Category,
  ConnectionStatus,
  ErrorCode,
  type HardwareWalletError,
  HardwareWalletType,
} from '@nembra/hardware-wallet-sdk';
import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import {
  buildQrHardwareWalletErrorAnalyticsProperties,
  type HardwareWalletConnectionState,
  type QRHardwareScanError,
} from '~/core/HardwareWallets';

/** Why the device is needed. */
export const HardwareWalletAnalyticsFlow = {
  Connection: 'connection',
  Message: 'message',
  Send: 'send',
  Swap: 'swap',
  Transaction: 'transaction',
} as const;
export type HardwareWalletAnalyticsFlow =
  (typeof HardwareWalletAnalyticsFlow)[keyof typeof HardwareWalletAnalyticsFlow];

export const HardwareWalletAnalyticsErrorType = {
  AppNotOpen: 'app_not_open',
  BluetoothOff: 'bluetooth_off',
  Disconnected: 'disconnected',
  Locked: 'locked',
  Other: 'other',
  PermissionDenied: 'permission_denied',
  Refused: 'refused',
  WrongDevice: 'wrong_device',
} as const;
export type HardwareWalletAnalyticsErrorType =
  (typeof HardwareWalletAnalyticsErrorType)[keyof typeof HardwareWalletAnalyticsErrorType];

const { AppNotOpen, BluetoothOff, Disconnected, Locked, Other, PermissionDenied, Refused, WrongDevice } =
  HardwareWalletAnalyticsErrorType;

const ERROR_TYPES: Partial<Record<ErrorCode, HardwareWalletAnalyticsErrorType>> = {
  [ErrorCode.AuthenticationDeviceLocked]: Locked,
  [ErrorCode.BluetoothDisabled]: BluetoothOff,
  [ErrorCode.DeviceMismatch]: WrongDevice,
  [ErrorCode.DeviceStateEthAppClosed]: AppNotOpen,
  [ErrorCode.PermissionBluetoothDenied]: PermissionDenied,
  [ErrorCode.PermissionCameraDenied]: PermissionDenied,
};

export function getAnalyticsErrorType({ category, code }: HardwareWalletError): HardwareWalletAnalyticsErrorType {
  if (category === Category.Connection) return ERROR_TYPES[code] ?? Disconnected;
  if (category === Category.UserAction) return ERROR_TYPES[code] ?? Refused;
  return ERROR_TYPES[code] ?? Other;
}

export function getErrorTypeFromConnectionState(
  state: HardwareWalletConnectionState,
): HardwareWalletAnalyticsErrorType | undefined {
  if (state.status === ConnectionStatus.AwaitingApp) return AppNotOpen;
  return state.status === ConnectionStatus.ErrorState ? getAnalyticsErrorType(state.error) : undefined;
}

/** Leaves out the error's message, which may contain an address or a path. */
export const getErrorDetails = ({ category, code }: HardwareWalletError) => ({
  error_code: code,
  error_category: category,
});

export function getQrHardwareScanErrorAnalyticsProperties({ message, metadata }: QRHardwareScanError) {
  const { qrHardwareScanErrorType, isUrFormat, receivedUrType } = metadata;
  return buildQrHardwareWalletErrorAnalyticsProperties({
    error: message,
    error_category: qrHardwareScanErrorType,
    is_ur_format: isUrFormat,
    received_ur_type: receivedUrType,
  });
}

const DEVICE_TYPES: Partial<Record<HardwareWalletType, string>> = {
  [HardwareWalletType.Ledger]: 'Ledger',
  [HardwareWalletType.Qr]: 'QR Hardware',
};

export const getAnalyticsDeviceType = (walletType: HardwareWalletType): string =>
  DEVICE_TYPES[walletType] ?? walletType;

const FLOWS: Partial<Record<string, HardwareWalletAnalyticsFlow>> = {
  [TransactionType.bridge]: HardwareWalletAnalyticsFlow.Swap,
  [TransactionType.bridgeApproval]: HardwareWalletAnalyticsFlow.Swap,
  [TransactionType.simpleSend]: HardwareWalletAnalyticsFlow.Send,
  [TransactionType.swap]: HardwareWalletAnalyticsFlow.Swap,
  [TransactionType.swapApproval]: HardwareWalletAnalyticsFlow.Swap,
  [TransactionType.tokenMethodTransfer]: HardwareWalletAnalyticsFlow.Send,
};

/** Without a pending approval, the device is being connected. */
export function getAnalyticsFlowFromApproval(
  approvalType: string | undefined,
  transactionType: string | undefined,
): HardwareWalletAnalyticsFlow {
  if (!approvalType) return HardwareWalletAnalyticsFlow.Connection;
  if (approvalType !== ApprovalType.Transaction) return HardwareWalletAnalyticsFlow.Message;
  return FLOWS[transactionType ?? ''] ?? HardwareWalletAnalyticsFlow.Transaction;
}
