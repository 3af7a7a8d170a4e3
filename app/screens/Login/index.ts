export { createRestoreWalletNavDetailsNested } from './recovery/navigationDetails';
export { createForgotPasswordNavDetails } from './reset/navigationDetails';
export { resetWallet } from './reset/resetWallet';
export { useDeviceAuthentication } from './useDeviceAuthentication';
