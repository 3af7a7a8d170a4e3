export { SeedlessOnboardingControllerErrorMessage, SeedlessOnboardingError } from './errors';
export {
  getInitialSeedlessOnboardingControllerStateWithDefaults,
  SeedlessOnboardingController,
} from './SeedlessOnboardingController';
export type * from './types';
export { EncAccountDataType, SecretType, SeedlessOnboardingMigrationVersion } from './types';
