export * from './SeedlessOnboardingController';
export type * from './types';
