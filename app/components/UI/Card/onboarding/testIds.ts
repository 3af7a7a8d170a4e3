export const CardOnboardingSelectors = {
  SIGN_UP_CONTINUE: 'signup-continue-button',
  SIGN_UP_HAS_ACCOUNT: 'signup-i-already-have-an-account-text',
  SIGN_UP_COUNTRY: 'signup-country-select',
  SIGN_UP_EMAIL: 'signup-email-input',
  SIGN_UP_PASSWORD: 'signup-password-input',
  CODE_INPUT: 'card-onboarding-code-input',
  CONTINUE: 'card-onboarding-continue-button',
  PHONE_REGION: 'card-onboarding-phone-region',
  PHONE_INPUT: 'card-onboarding-phone-input',
  VERIFF_PAGE: 'card-onboarding-veriff-page',
  FIRST_NAME: 'card-onboarding-first-name',
  LAST_NAME: 'card-onboarding-last-name',
  DATE_OF_BIRTH: 'card-onboarding-date-of-birth',
  NATIONALITY: 'card-onboarding-nationality',
  SSN: 'card-onboarding-ssn',
  ADDRESS_LINE_1: 'card-onboarding-address-line-1',
  ADDRESS_LINE_2: 'card-onboarding-address-line-2',
  CITY: 'card-onboarding-city',
  STATE: 'card-onboarding-state',
  ZIP: 'card-onboarding-zip',
  CONSENT: 'card-onboarding-consent',
  SPEND_INPUT: 'card-onboarding-spend-input',
  LIMIT_INPUT: 'card-onboarding-limit-input',
} as const;

export const RegionSelectorSelectors = {
  ITEM: 'region-selector-item',
  EMOJI: 'region-selector-item-emoji',
  NAME: 'region-selector-item-name',
  AREA_CODE: 'region-selector-item-area-code',
} as const;

export const ImmersveFundingApprovalSelectors = {
  ACCOUNT_ROW: 'immersve-funding-approval-account-row',
  TOKEN_ROW: 'immersve-funding-approval-token-row',
} as const;
