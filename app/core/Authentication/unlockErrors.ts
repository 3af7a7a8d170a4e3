import { KeyringControllerError, type KeyringControllerErrorCode } from '@nembra/keyring-controller';
import { EncryptorError, type EncryptorErrorCode } from '@nembra/vault-encryptor';
import { UNLOCK_WALLET_ERROR_MESSAGES } from '~/constants/authentication';
import {
  JSON_PARSE_ERROR_UNEXPECTED_TOKEN,
  PASSCODE_NOT_SET_ERROR,
  VAULT_ERROR,
  WRONG_PASSWORD_ERROR,
  WRONG_PASSWORD_ERROR_ANDROID,
  WRONG_PASSWORD_ERROR_ANDROID_2,
} from '~/constants/error';

export const UnlockWalletErrorType = {
  INVALID_PASSWORD: 'INVALID_PASSWORD',
  PASSWORD_NOT_SET: 'PASSWORD_NOT_SET',
  ANDROID_PIN_DENIED: 'ANDROID_PIN_DENIED',
  VAULT_CORRUPTION: 'VAULT_CORRUPTION',
  UNRECOGNIZED_ERROR: 'UNRECOGNIZED_ERROR',
  IOS_USER_CANCELLED_BIOMETRICS: 'IOS_USER_CANCELLED_BIOMETRICS',
} as const;
export type UnlockWalletErrorType = (typeof UnlockWalletErrorType)[keyof typeof UnlockWalletErrorType];

/** The wallet's own errors have codes, so their wording does not matter. */
const TYPES_BY_CODE: Partial<Record<EncryptorErrorCode | KeyringControllerErrorCode, UnlockWalletErrorType>> = {
  'wrong-password': 'INVALID_PASSWORD',
  'invalid-vault': 'VAULT_CORRUPTION',
  'invalid-json': 'VAULT_CORRUPTION',
  // The backup may have a missing vault as well as a damaged one.
  'no-vault': 'VAULT_CORRUPTION',
};

const { ANDROID_BIOMETRIC_LOCKOUT, ANDROID_PIN_DENIED, IOS_USER_CANCELLED_BIOMETRICS } = UNLOCK_WALLET_ERROR_MESSAGES;

/** Errors of the phone's libraries can only be recognised by their texts. */
const TEXTS_BY_TYPE: [UnlockWalletErrorType, string[]][] = [
  ['INVALID_PASSWORD', [WRONG_PASSWORD_ERROR, WRONG_PASSWORD_ERROR_ANDROID, WRONG_PASSWORD_ERROR_ANDROID_2]],
  ['ANDROID_PIN_DENIED', [ANDROID_PIN_DENIED]],
  ['IOS_USER_CANCELLED_BIOMETRICS', [IOS_USER_CANCELLED_BIOMETRICS]],
  ['PASSWORD_NOT_SET', [PASSCODE_NOT_SET_ERROR]],
  ['VAULT_CORRUPTION', [VAULT_ERROR, JSON_PARSE_ERROR_UNEXPECTED_TOKEN]],
];

/** Classifies why the wallet did not open or refused its password. */
export function getUnlockWalletErrorType(error: unknown): UnlockWalletErrorType {
  const isOwn = error instanceof EncryptorError || error instanceof KeyringControllerError;
  const known = isOwn ? TYPES_BY_CODE[error.code] : undefined;
  if (known) return known;
  const found = TEXTS_BY_TYPE.find(([, texts]) => texts.some((text) => containsErrorMessage(error, text)));
  return found?.[0] ?? UnlockWalletErrorType.UNRECOGNIZED_ERROR;
}

export function isBiometricUnlockCancelledByUser(error: unknown): boolean {
  return [ANDROID_PIN_DENIED, IOS_USER_CANCELLED_BIOMETRICS].some((text) => containsErrorMessage(error, text));
}

export function isAndroidKeychainBiometricLockout(error: unknown): boolean {
  // "code: 70" is a different failure.
  return new RegExp(`${ANDROID_BIOMETRIC_LOCKOUT}(?!\\d)`).test(messageOf(error));
}

export function containsErrorMessage(error: unknown, text: string): boolean {
  return messageOf(error).includes(text);
}

export function messageOf(error: unknown): string {
  return (error instanceof Error && error.message) || String(error);
}
