export { FirstStepsSection } from './FirstStepsSection';
export { WalletHomeOnboardingStepsSelectors } from './testIds';
