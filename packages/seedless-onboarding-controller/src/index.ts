/** Backs the wallet up behind a social login and the password. */

export {
  InvalidPrimarySecretDataTypeError,
  isLoginEndedError,
  isUnreachableError,
  PasswordSyncError,
  RecoveryError,
  SeedlessOnboardingControllerErrorMessage,
  SeedlessOnboardingError,
} from './errors';
export {
  getInitialSeedlessOnboardingControllerStateWithDefaults,
  PASSWORD_OUTDATED_CACHE_TTL_MS,
  SeedlessOnboardingController,
  type SeedlessOnboardingControllerOptions,
} from './SeedlessOnboardingController';
export type { SecretText } from './SessionVault';
export type * from './types';
export { EncAccountDataType, SecretType, SeedlessOnboardingMigrationVersion } from './types';
