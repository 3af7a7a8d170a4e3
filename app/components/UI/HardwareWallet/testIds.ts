export const HardwareWalletSheetTestIds = {
  SHEET: 'hardware-wallet-bottom-sheet',
  CANCEL_BUTTON: 'hardware-wallet-cancel',
  CONTINUE_BUTTON: 'hardware-wallet-continue',
  SETTINGS_BUTTON: 'hardware-wallet-open-settings',
  DEVICE_SELECTION_EMPTY: 'device-selection-empty',
} as const;

export const SelectHardwareWalletSelectorsIDs = {
  LEDGER_BUTTON: 'ledger-hardware-button',
  KEYSTONE_BUTTON: 'keystone-hardware-button',
  ONEKEY_BUTTON: 'onekey-hardware-button',
  OTHER_QR_BUTTON: 'qr-hardware-button',
} as const;
