/**
 * Fixed ids for the inputs, buttons and other elements of the native provider's screens, grouped
 * by screen. Because of "as const", the values keep their literal types and cannot be reassigned
 * in typed code.
 */
export const VerifyIdentitySelectorsIDs = {
  CONTINUE_BUTTON: 'ramps-verify-identity-continue-button',
  PRIVACY_POLICY_LINK_1: 'privacy-policy-link-1',
  PRIVACY_POLICY_LINK_2: 'privacy-policy-link-2',
} as const;
export const EnterEmailSelectorsIDs = {
  EMAIL_INPUT: 'ramps-enter-email-input',
  SEND_EMAIL_BUTTON: 'ramps-enter-email-send-button',
} as const;
export const OtpCodeSelectorsIDs = {
  OTP_CODE_SCREEN: 'otp-code-screen',
  OTP_CODE_INPUT: 'otp-code-input',
  PASTE_BUTTON: 'otp-code-paste-button',
  SUBMIT_BUTTON: 'otp-code-submit-button',
} as const;
export const BASIC_INFO_TEST_IDS = {
  LOGOUT_BUTTON: 'basic-info-logout-button',
  FIRST_NAME_INPUT: 'first-name-input',
  LAST_NAME_INPUT: 'last-name-input',
  PHONE_INPUT: 'phone-input',
  PHONE_COUNTRY_SELECTOR: 'phone-country-selector',
  DATE_OF_BIRTH_INPUT: 'date-of-birth-input',
  SSN_INFO_BUTTON: 'ssn-info-button',
  SSN_INPUT: 'ssn-input',
  CONTINUE_BUTTON: 'continue-button',
} as const;
/**
 * The key CONTINUE_BUTTON also exists in other groups, but its value differs in each:
 * "address-continue-button" here, "continue-button" for the basic information. Screens in a stack
 * can be mounted together, so equal values would make a lookup by id ambiguous.
 */
export const ENTER_ADDRESS_TEST_IDS = {
  ADDRESS_LINE_1_INPUT: 'address-line-1-input',
  ADDRESS_LINE_2_INPUT: 'address-line-2-input',
  CITY_INPUT: 'city-input',
  STATE_INPUT: 'state-input',
  POSTAL_CODE_INPUT: 'postal-code-input',
  COUNTRY_INPUT: 'country-input',
  CONTINUE_BUTTON: 'address-continue-button',
} as const;
export const ORDER_PROCESSING_TEST_IDS = { MAIN_ACTION_BUTTON: 'main-action-button' } as const;
export const KYC_PROCESSING_TEST_IDS = { ACTIVITY_INDICATOR: 'activity-indicator' } as const;
