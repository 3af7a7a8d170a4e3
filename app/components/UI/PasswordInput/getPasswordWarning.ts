import { getUnlockWalletErrorType, UnlockWalletErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';

/** What stands under the field after a typed password has not brought the secret. */
export function getPasswordWarning(error: unknown): string {
  const isWrongPassword = getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD;
  return strings(isWrongPassword ? 'reveal_credential.warning_incorrect_password' : 'reveal_credential.unknown_error');
}
