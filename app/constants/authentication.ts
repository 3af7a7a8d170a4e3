/** How the stored password is released. Never change a value: users' phones store it. */
export const AuthenticationType = {
  BIOMETRIC: 'biometrics',
  PASSCODE: 'device_passcode',
  DEVICE_AUTHENTICATION: 'device_authentication',
  /** Released without asking the user. */
  REMEMBER_ME: 'remember_me',
  /** Not stored: the user types it at every unlock. */
  PASSWORD: 'password',
  UNKNOWN: 'unknown',
} as const;
export type AuthenticationType = (typeof AuthenticationType)[keyof typeof AuthenticationType];

export const MIN_PASSWORD_LENGTH = 8;

/** Parts of the error messages of the vault and of secure storage. */
export const UNLOCK_WALLET_ERROR_MESSAGES = {
  ANDROID_WRONG_PASSWORD: 'error:1e000065:Cipher functions:OPENSSL_internal:BAD_DECRYPT',
  ANDROID_WRONG_PASSWORD_2: 'error in DoCipher, status: 2',
  ANDROID_PIN_DENIED: 'Error: Cancel',
  ANDROID_BIOMETRIC_LOCKOUT: 'code: 7',
  IOS_USER_CANCELLED_BIOMETRICS: 'User canceled the operation',
  PASSCODE_NOT_SET: 'Passcode not set.',
  WRONG_PASSWORD: 'Decrypt failed',
  PREVIOUS_VAULT_NOT_FOUND: 'Cannot unlock without a previous vault.',
  JSON_PARSE_ERROR: 'JSON Parse error',
  PASSWORD_REQUIREMENTS_NOT_MET: 'Password requirements not met',
  USER_NOT_AUTHENTICATED: 'User not authenticated',
} as const;

/** The beginning of the error message of a failed reauthentication. */
export const ReauthenticateErrorType = {
  PASSWORD_NOT_SET_WITH_BIOMETRICS: 'PASSWORD_NOT_SET_WITH_BIOMETRICS',
  BIOMETRIC_ERROR: 'BIOMETRIC_ERROR',
} as const;
export type ReauthenticateErrorType = (typeof ReauthenticateErrorType)[keyof typeof ReauthenticateErrorType];
