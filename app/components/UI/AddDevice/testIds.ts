export const AddDeviceToWalletTestIds = {
  SCREEN: 'add-device-to-wallet-screen',
  SCAN_QR_CODE_BUTTON: 'add-device-to-wallet-scan-qr-code-button',
  IMPORT_BUTTON: 'add-device-to-wallet-import-button',
  VERIFICATION_CODE: 'add-device-verification-code',
} as const;
