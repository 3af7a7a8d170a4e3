export { createRestoreWalletNavDetailsNested } from './recovery/navigationDetails';
export { ForgotPasswordButton } from './reset/ForgotPasswordButton';
export { createForgotPasswordNavDetails } from './reset/navigationDetails';
export { resetWallet } from './reset/resetWallet';
export { useErasureWarning } from './reset/useErasureWarning';
export { describeSocialError, isSocialError } from './social/describeSocialError';
export { SocialPassword } from './social/SocialPassword';
export { usePromptSeedlessRelogin } from './social/usePromptSeedlessRelogin';
export { useDeviceAuthentication } from './useDeviceAuthentication';
