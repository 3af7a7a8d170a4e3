import { Authentication } from './instance';

export { AuthenticationType, ReauthenticateErrorType } from '~/constants/authentication';
export { AuthenticationError } from './AuthenticationError';
export { isOsAuthType } from './AuthenticationService';
export { doesPasswordMatch } from './doesPasswordMatch';
export {
  SeedlessOnboardingControllerError,
  SeedlessOnboardingControllerErrorType,
} from './SeedlessOnboardingControllerError';
export type * from './tables';
export type * from './types';
export {
  containsErrorMessage,
  getUnlockWalletErrorType,
  isAndroidKeychainBiometricLockout,
  isBiometricUnlockCancelledByUser,
  messageOf,
  UnlockWalletErrorType,
} from './unlockErrors';
export { useAuthentication } from './useAuthentication';
export { Authentication };
