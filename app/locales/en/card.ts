import { cardOnboardingTexts } from './cardOnboarding';

export const cardTexts = { ...cardOnboardingTexts } as const;
