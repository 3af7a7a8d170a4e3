export { onboardingReducer, WALLET_HOME_ONBOARDING_STEPS_INITIAL } from './onboardingReducer';
export type * from './types';
