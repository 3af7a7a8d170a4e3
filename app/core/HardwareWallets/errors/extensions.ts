import type { IconColor, IconName } from '@nembra/design-system';
import { ErrorCode, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { strings, type TextKey } from '~/locales/i18n';

export const RecoveryAction = { ACKNOWLEDGE: 'acknowledge', RETRY: 'retry', OPEN_SETTINGS: 'open_settings' } as const;
export type RecoveryAction = (typeof RecoveryAction)[keyof typeof RecoveryAction];

export type ErrorExtension = {
  getLocalizedMessage(walletType?: HardwareWalletType): string;
  getLocalizedTitle(walletType?: HardwareWalletType): string;
  icon: IconName;
  iconColor: IconColor;
  recoveryAction: RecoveryAction;
};

/** The name of a kind of device that users know. */
export function getHardwareWalletName(walletType?: HardwareWalletType): string {
  if (walletType === HardwareWalletType.Ledger) return 'Ledger';
  if (walletType === HardwareWalletType.Trezor) return 'Trezor';
  if (walletType === HardwareWalletType.OneKey) return 'OneKey';
  if (walletType === HardwareWalletType.Lattice) return 'Lattice';
  return strings('hardware_wallet.device');
}

const { ACKNOWLEDGE, RETRY, OPEN_SETTINGS } = RecoveryAction;

const extension = (
  title: TextKey,
  message: TextKey,
  recoveryAction: RecoveryAction = RETRY,
  icon: IconName = 'Danger',
  iconColor: IconColor = 'warning-default',
): ErrorExtension => ({
  getLocalizedTitle: (walletType) => strings(title, { device: getHardwareWalletName(walletType) }),
  getLocalizedMessage: (walletType) => strings(message, { device: getHardwareWalletName(walletType) }),
  icon,
  iconColor,
  recoveryAction,
});

/** The text for each error, and what the app offers to do about it. */
export const MOBILE_ERROR_EXTENSIONS: Readonly<Record<ErrorCode, ErrorExtension>> = {
  [ErrorCode.Unknown]: extension(
    'hardware_wallet.error.something_went_wrong',
    'hardware_wallet.error.unknown_message',
    RETRY,
  ),
  [ErrorCode.UserRejected]: extension(
    'hardware_wallet.error.rejected',
    'hardware_wallet.error.rejected_message',
    ACKNOWLEDGE,
  ),
  [ErrorCode.UserCancelled]: extension(
    'hardware_wallet.error.cancelled',
    'hardware_wallet.error.cancelled_message',
    ACKNOWLEDGE,
  ),
  [ErrorCode.UserConfirmationRequired]: extension(
    'hardware_wallet.error.pending',
    'hardware_wallet.error.pending_message',
    RETRY,
    'Clock',
  ),
  [ErrorCode.DeviceDisconnected]: extension(
    'hardware_wallet.error.disconnected',
    'hardware_wallet.error.disconnected_message',
    RETRY,
    'Bluetooth',
  ),
  [ErrorCode.DeviceUnresponsive]: extension(
    'hardware_wallet.error.unresponsive',
    'hardware_wallet.error.unresponsive_message',
    RETRY,
    'Clock',
  ),
  [ErrorCode.DeviceNotFound]: extension(
    'hardware_wallet.error.not_found',
    'hardware_wallet.error.not_found_message',
    RETRY,
    'Bluetooth',
  ),
  [ErrorCode.DeviceMismatch]: extension(
    'hardware_wallet.error.mismatch',
    'hardware_wallet.error.mismatch_message',
    RETRY,
    'Hardware',
  ),
  [ErrorCode.DeviceInvalidRequest]: extension(
    'hardware_wallet.error.invalid_request',
    'hardware_wallet.error.invalid_request_message',
    ACKNOWLEDGE,
  ),
  [ErrorCode.DeviceStateEthAppClosed]: extension(
    'hardware_wallet.error.app_closed',
    'hardware_wallet.error.app_closed_message',
    RETRY,
    'Hardware',
  ),
  [ErrorCode.DeviceStateBlindSignNotSupported]: extension(
    'hardware_wallet.error.blind_signing',
    'hardware_wallet.error.blind_signing_message',
    RETRY,
  ),
  [ErrorCode.DeviceStateOnlyV4Supported]: extension(
    'hardware_wallet.error.only_v4',
    'hardware_wallet.error.only_v4_message',
    ACKNOWLEDGE,
  ),
  [ErrorCode.DeviceMissingCapability]: extension(
    'hardware_wallet.error.app_missing',
    'hardware_wallet.error.app_missing_message',
    RETRY,
    'Hardware',
  ),
  [ErrorCode.AuthenticationDeviceLocked]: extension(
    'hardware_wallet.error.locked',
    'hardware_wallet.error.locked_message',
    RETRY,
    'Lock',
  ),
  [ErrorCode.BluetoothConnectionFailed]: extension(
    'hardware_wallet.error.connection_failed',
    'hardware_wallet.error.connection_failed_message',
    RETRY,
    'Bluetooth',
  ),
  [ErrorCode.BluetoothDisabled]: extension(
    'hardware_wallet.error.bluetooth_off',
    'hardware_wallet.error.bluetooth_off_message',
    RETRY,
    'Bluetooth',
  ),
  [ErrorCode.PermissionBluetoothDenied]: extension(
    'hardware_wallet.error.bluetooth_denied',
    'hardware_wallet.error.bluetooth_denied_message',
    OPEN_SETTINGS,
    'Bluetooth',
  ),
  [ErrorCode.PermissionCameraDenied]: extension(
    'hardware_wallet.error.camera_denied',
    'hardware_wallet.error.camera_denied_message',
    OPEN_SETTINGS,
    'QrCode',
  ),
  [ErrorCode.QrScanFailed]: extension(
    'hardware_wallet.error.qr_scan',
    'hardware_wallet.error.qr_scan_message',
    RETRY,
    'QrCode',
  ),
};

export const getTitleForErrorCode = (code: ErrorCode, walletType?: HardwareWalletType): string =>
  MOBILE_ERROR_EXTENSIONS[code]?.getLocalizedTitle(walletType) ?? strings('hardware_wallet.error.something_went_wrong');

/** Use this, not `userMessage`: errors of the keyrings have the developers' English text there. */
export const getMessageForErrorCode = (code: ErrorCode, walletType?: HardwareWalletType): string =>
  MOBILE_ERROR_EXTENSIONS[code].getLocalizedMessage(walletType);

export const getIconForErrorCode = (code: ErrorCode): IconName => MOBILE_ERROR_EXTENSIONS[code]?.icon ?? 'Danger';

export const getIconColorForErrorCode = (code: ErrorCode): IconColor =>
  MOBILE_ERROR_EXTENSIONS[code]?.iconColor ?? 'warning-default';

export const getRecoveryActionForErrorCode = (code: ErrorCode): RecoveryAction =>
  MOBILE_ERROR_EXTENSIONS[code]?.recoveryAction ?? RETRY;
