export const HwQrScannerSelectorsIDs = {
  CONTAINER: 'hw-qr-scanner',
  STEP_TEXT: 'hw-qr-scanner-step-text',
  CANCEL_BUTTON: 'hw-qr-scanner-cancel-button',
  LEARN_MORE_BUTTON: 'hw-qr-scanner-learn-more-button',
  TRY_AGAIN_BUTTON: 'hw-qr-scanner-try-again-button',
  OPEN_SETTINGS_BUTTON: 'hw-qr-scanner-open-settings-button',
} as const;

export const ConnectQRHardwareSelectorsIDs = {
  CONTAINER: 'connect-qr-hardware-container',
  HEADER: 'connect-qr-hardware-header',
  CONTINUE_BUTTON: 'qr-continue-button',
} as const;

export const AccountSelectorSelectorsIDs = {
  NEXT_BUTTON: 'account-selector-next-button',
  PREVIOUS_BUTTON: 'account-selector-previous-button',
  FORGET_BUTTON: 'account-selector-forget-button',
  FORGET_CONFIRM_BUTTON: 'account-selector-forget-confirm-button',
  UNLOCK_BUTTON: 'account-selector-unlock-button',
} as const;

export const QrSigningSelectorsIDs = {
  CODE: 'qr-signing-code',
  SCAN_BUTTON: 'qr-signing-scan-button',
} as const;
