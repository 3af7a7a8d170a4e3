export const SDKConnectV2OtpModalSelectors = {
  CONTAINER: 'sdk-connect-v2-otp-modal',
  CLOSE_BUTTON: 'sdk-connect-v2-otp-modal-close-button',
  OTP_CODE: 'sdk-connect-v2-otp-modal-code',
  COUNTDOWN: 'sdk-connect-v2-otp-modal-countdown',
  SECURITY_NOTICE: 'sdk-connect-v2-otp-modal-security-notice',
} as const;

export const SDKSelectorsIDs = {
  CONNECTION_DETAILS_BUTTON: 'sdk-connection-details-button',
  LOADING: 'sdk-loading',
  FEEDBACK: 'sdk-feedback',
  DISCONNECT_BUTTON: 'sdk-disconnect-button',
} as const;
