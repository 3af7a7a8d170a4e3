import { getUnlockWalletErrorType, UnlockWalletErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';

/** Message below the field after the password was wrong or the secret could not be read. */
export function getPasswordWarning(error: unknown): string {
  const isWrongPassword = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
  return strings(isWrongPassword ? 'reveal_credential.warning_incorrect_password' : 'reveal_credential.unknown_error');
}
