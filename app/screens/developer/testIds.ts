export const ConfirmationsDeveloperOptionsTestIds = {
  PERPS_WITHDRAW_BUTTON: 'confirmations-developer-options-perps-withdraw-button',
  MONEY_ACCOUNT_DEPOSIT_BUTTON: 'confirmations-developer-options-money-account-deposit-button',
  MONEY_ACCOUNT_WITHDRAW_BUTTON: 'confirmations-developer-options-money-account-withdraw-button',
} as const;

export const DeveloperRowsSelectorsIDs = {
  GALLERY: 'component-gallery-settings',
  FEATURE_FLAGS: 'feature-flag-override-settings',
  AES_CRYPTO_TEST_FORM: 'aes-crypto-settings',
  DEVELOPER_OPTIONS: 'developer-options-settings',
} as const;

export const DeveloperOptionsSelectorsIDs = {
  CONTAINER: 'developer-options',
  BACK_BUTTON: 'developer-options-back-button',
} as const;

export const AesCryptoTestFormSelectorsIDs = {
  CONTAINER: 'aes-crypto-test-form',
  BACK_BUTTON: 'aes-crypto-back-button',
  getInput: (name: string) => `aes-crypto-${name}`,
  getButton: (name: string) => `aes-crypto-make-${name}`,
  getResult: (name: string) => `aes-crypto-result-${name}`,
} as const;

export const FeatureFlagOverrideSelectorsIDs = {
  CONTAINER: 'feature-flag-override',
  BACK_BUTTON: 'feature-flag-override-back-button',
  CLEAR_BUTTON: 'feature-flag-override-clear',
  SEARCH: 'feature-flag-override-search',
  VALUE_INPUT: 'feature-flag-override-value',
  SAVE_BUTTON: 'feature-flag-override-save',
  getRow: (name: string) => `feature-flag-${name}`,
  getEdit: (name: string) => `feature-flag-edit-${name}`,
} as const;
