export { cardOnboardingStore, cardTokenStore } from './stores';
