export const onboardingWizardTexts = {
  step2: { title: 'Your accounts' },
} as const;
