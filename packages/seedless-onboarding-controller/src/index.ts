export {
  getInitialSeedlessOnboardingControllerStateWithDefaults,
  SeedlessOnboardingController,
} from './SeedlessOnboardingController';
export type * from './types';
