export * from './onboardingReducer';
export type * from './types';
