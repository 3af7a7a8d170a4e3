/**
 * Holds the test IDs that components set and tests look up, so that both sides use one constant.
 * With "as const" the values keep their literal types and cannot be reassigned in typed code.
 */
export const InviterFieldSelectorsIDs = {
  INVITER_WALLET_INPUT_ID: 'inviter-wallet-input',
  INVITER_WALLET_SCAN_BUTTON_ID: 'inviter-wallet-scan-button',
  INVITER_WALLET_ERROR_ID: 'inviter-wallet-error',
  INVITER_POLICY_HELP_TEXT_ID: 'inviter-policy-help-text',
  INVITER_POLICY_RETRY_BUTTON_ID: 'inviter-policy-retry-button',
} as const;

export const VornRegistrationSelectorsIDs = {
  CHECKING: 'vorn-registration-checking',
  FORM: 'vorn-registration-form',
  SUBMIT_BUTTON: 'vorn-registration-submit-button',
  WITHOUT_INVITER_BUTTON: 'vorn-registration-without-inviter-button',
  SUMMARY: 'vorn-registration-summary',
  NOTICE: 'vorn-registration-notice',
} as const;
