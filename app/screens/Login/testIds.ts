/**
 * Names the test IDs of the login views and of the forgotten password sheet in two constant
 * tables, so that a view and whatever looks it up can share one spelling. SocialPassword takes its
 * IDs from the first table.
 */
export const LoginViewSelectors = {
  CONTAINER: 'login',
  PASSWORD_ERROR: 'invalid-password-error',
  RESET_WALLET: 'reset-wallet-button',
  LOGIN_BUTTON_ID: 'log-in-button',
  TITLE_ID: 'login-title',
  REMEMBER_ME_SWITCH: 'login-with-remember-me-switch',
  BIOMETRIC_SWITCH: 'login-with-biometric-switch',
  PASSWORD_INPUT: 'login-password-input',
  DEVICE_AUTHENTICATION_ICON: 'device-authentication-icon',
  OTHER_METHODS_BUTTON: 'other-methods-button',
} as const;

/**
 * Each value starts with the modal's own prefix, so none equals an ID in the table above.
 */
export const ForgotPasswordModalSelectorsIDs = {
  CONTAINER: 'forgot-password-modal-container',
  TITLE: 'forgot-password-modal-title',
  DESCRIPTION: 'forgot-password-modal-description',
  UNLOCK_BUTTON: 'forgot-password-modal-unlock-button',
  RESET_WALLET_BUTTON: 'forgot-password-modal-reset-wallet-button',
  YES_RESET_WALLET_BUTTON: 'forgot-password-modal-yes-reset-wallet-button',
  CANCEL_BUTTON: 'forgot-password-modal-cancel-button',
  WARNING_TEXT: 'forgot-password-modal-warning-text',
  BACK_BUTTON: 'forgot-password-modal-back-button',
} as const;
