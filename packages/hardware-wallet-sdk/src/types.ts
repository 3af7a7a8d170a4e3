export const HardwareWalletType = {
  Ledger: 'ledger',
  Trezor: 'trezor',
  OneKey: 'onekey',
  Lattice: 'lattice',
  Qr: 'qr',
  Unknown: 'unknown',
} as const;
export type HardwareWalletType = (typeof HardwareWalletType)[keyof typeof HardwareWalletType];

/** Where the one connection stands that the sheet shows. */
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

/** What an adapter reports. */
export type DeviceEventPayload = {
  event: DeviceEvent;
  deviceId?: string;
  error?: Error;
  /** With `AppNotOpen` the app that is needed, not the one that runs. */
  currentAppName?: string;
};

/** Any object with such a `code` is read as an error of a device, so no other system may use these values. */
export const ErrorCode = {
  Unknown: 'hardware-wallet/unknown',
  UserRejected: 'hardware-wallet/user-rejected',
  UserCancelled: 'hardware-wallet/user-cancelled',
  UserConfirmationRequired: 'hardware-wallet/user-confirmation-required',
  DeviceDisconnected: 'hardware-wallet/device-disconnected',
  DeviceUnresponsive: 'hardware-wallet/device-unresponsive',
  /** A scan ended with no device in reach. */
  DeviceNotFound: 'hardware-wallet/device-not-found',
  /** The connected device does not hold the account. */
  DeviceMismatch: 'hardware-wallet/device-mismatch',
  /** The device did not take the data of the request. */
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
  /** A code was scanned that is not the awaited one. */
  QrScanFailed: 'hardware-wallet/qr-scan-failed',
} as const;
export type ErrorCode = (typeof ErrorCode)[keyof typeof ErrorCode];

/** How bad the error of a device is. Alerts of the confirmation screens have a `Severity` of their own. */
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

/** What the camera is asked for: the accounts of a device, or its signature. */
export const QrScanRequestType = { PAIR: 'pair', SIGN: 'sign' } as const;
export type QrScanRequestType = (typeof QrScanRequestType)[keyof typeof QrScanRequestType];
