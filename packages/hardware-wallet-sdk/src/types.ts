export const HardwareWalletType = {
  Ledger: 'ledger',
  Trezor: 'trezor',
  OneKey: 'onekey',
  Lattice: 'lattice',
  Qr: 'qr',
  Unknown: 'unknown',
} as const;
export type HardwareWalletType = (typeof HardwareWalletType)[keyof typeof HardwareWalletType];

/** The state of the connection that the hardware-wallet sheet shows. */
export const ConnectionStatus = {
  Disconnected: 'disconnected',
  Scanning: 'scanning',
  Connecting: 'connecting',
  Connected: 'connected',
  Ready: 'ready',
  AwaitingApp: 'awaiting_app',
  AwaitingConfirmation: 'awaiting_confirmation',
  ErrorState: 'error',
} as const;
export type ConnectionStatus = (typeof ConnectionStatus)[keyof typeof ConnectionStatus];

export const DeviceEvent = {
  Connected: 'connected',
  Disconnected: 'disconnected',
  ConnectionFailed: 'connection_failed',
  DeviceLocked: 'device_locked',
  AppOpened: 'app_opened',
  AppNotOpen: 'app_not_open',
  AppChanged: 'app_changed',
  ConfirmationRequired: 'confirmation_required',
  ConfirmationReceived: 'confirmation_received',
  ConfirmationRejected: 'confirmation_rejected',
  OperationTimeout: 'operation_timeout',
  PermissionChanged: 'permission_changed',
} as const;
export type DeviceEvent = (typeof DeviceEvent)[keyof typeof DeviceEvent];

/** An event that an adapter reports. */
export type DeviceEventPayload = {
  event: DeviceEvent;
  deviceId?: string;
  error?: Error;
  /** For `AppNotOpen`, the required app and not the open one. */
  currentAppName?: string;
};

/**
 * Any object with one of these codes is treated as a hardware-wallet error, so no other part of the app may use them.
 */
export const ErrorCode = {
  Unknown: 'hardware-wallet/unknown',
  UserRejected: 'hardware-wallet/user-rejected',
  UserCancelled: 'hardware-wallet/user-cancelled',
  UserConfirmationRequired: 'hardware-wallet/user-confirmation-required',
  DeviceDisconnected: 'hardware-wallet/device-disconnected',
  DeviceUnresponsive: 'hardware-wallet/device-unresponsive',
  /** The scan ended without finding a device. */
  DeviceNotFound: 'hardware-wallet/device-not-found',
  /** The connected device does not have the account. */
  DeviceMismatch: 'hardware-wallet/device-mismatch',
  /** The device refused the request's data. */
  DeviceInvalidRequest: 'hardware-wallet/device-invalid-request',
  DeviceStateEthAppClosed: 'hardware-wallet/device-state-eth-app-closed',
  DeviceStateBlindSignNotSupported: 'hardware-wallet/device-state-blind-sign-not-supported',
  DeviceStateOnlyV4Supported: 'hardware-wallet/device-state-only-v4-supported',
  DeviceMissingCapability: 'hardware-wallet/device-missing-capability',
  AuthenticationDeviceLocked: 'hardware-wallet/authentication-device-locked',
  BluetoothConnectionFailed: 'hardware-wallet/bluetooth-connection-failed',
  BluetoothDisabled: 'hardware-wallet/bluetooth-disabled',
  PermissionBluetoothDenied: 'hardware-wallet/permission-bluetooth-denied',
  PermissionCameraDenied: 'hardware-wallet/permission-camera-denied',
  /** The scanned code is not the expected one. */
  QrScanFailed: 'hardware-wallet/qr-scan-failed',
} as const;
export type ErrorCode = (typeof ErrorCode)[keyof typeof ErrorCode];

/** The severity of a hardware-wallet error. Alerts on approval screens have their own `Severity`. */
export const Severity = { Info: 'info', Warning: 'warning', Err: 'error', Critical: 'critical' } as const;
export type Severity = (typeof Severity)[keyof typeof Severity];

export const Category = {
  Success: 'success',
  Authentication: 'authentication',
  Protocol: 'protocol',
  Connection: 'connection',
  DeviceState: 'device_state',
  UserAction: 'user_action',
  Configuration: 'configuration',
  Unknown: 'unknown',
} as const;
export type Category = (typeof Category)[keyof typeof Category];

export type ErrorMapping = { code: ErrorCode; severity: Severity; category: Category; message: string };

/** The expected QR code: a device's accounts, or its signature. */
export const QrScanRequestType = { PAIR: 'pair', SIGN: 'sign' } as const;
export type QrScanRequestType = (typeof QrScanRequestType)[keyof typeof QrScanRequestType];
