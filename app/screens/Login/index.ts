export { createRestoreWalletNavDetailsNested } from './recovery/navigationDetails';
export { createForgotPasswordNavDetails } from './reset/navigationDetails';
export { useDeviceAuthentication } from './useDeviceAuthentication';
