export const OnboardingInterestQuestionnaireTestIds = {
  SCREEN: 'onboarding-interest-questionnaire-screen',
  GRID_ROW_PREFIX: 'onboarding-interest-grid-row-',
  OPTION_PREFIX: 'onboarding-interest-option-',
  OPTION_ICON_PREFIX: 'onboarding-interest-option-icon-',
  CONTINUE_BUTTON: 'onboarding-interest-continue-button',
  SKIP_BUTTON: 'onboarding-interest-skip-button',
  OTHER_TEXT: 'onboarding-interest-other-text',
} as const;

export const OtherBottomSheetTestIds = {
  BOTTOM_SHEET: 'onboarding-interest-other-bottom-sheet',
  KEYBOARD_OFFSET_CONTAINER: 'onboarding-interest-other-keyboard-offset-container',
  TEXT_INPUT: 'onboarding-interest-other-text-input',
  DONE_BUTTON: 'onboarding-interest-other-done-button',
} as const;

export const InterestSelectionIndicatorTestIds = { CONTAINER: 'onboarding-interest-selection-indicator' } as const;

export const OnboardingCryptoExperienceQuestionnaireTestIds = {
  SCREEN: 'onboarding-crypto-experience-questionnaire-screen',
  OPTION_PREFIX: 'onboarding-crypto-experience-option-',
  CONTINUE_BUTTON: 'onboarding-crypto-experience-continue-button',
  SKILL_BAR_PREFIX: 'onboarding-crypto-experience-skill-bar-',
} as const;
