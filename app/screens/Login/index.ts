export { createRestoreWalletNavDetailsNested } from './recovery/navigationDetails';
export { createForgotPasswordNavDetails } from './reset/navigationDetails';
export { resetWallet } from './reset/resetWallet';
export { describeSocialError, isSocialError, needsNewLogin } from './social/describeSocialError';
export { SocialPassword } from './social/SocialPassword';
export { useDeviceAuthentication } from './useDeviceAuthentication';
