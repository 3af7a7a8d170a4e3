export const QRScannerSelectorsIDs = {
  CONTAINER: 'qr-scanner',
  PASTE_FIELD: 'qr-scanner-paste-field',
  CONTINUE_BUTTON: 'qr-scanner-continue-button',
} as const;
