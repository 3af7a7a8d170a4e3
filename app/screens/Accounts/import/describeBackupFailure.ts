import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { strings } from '~/locales/i18n';
import { isSocialError } from '~/screens/Login';
import type { AlertContent } from '~/util/alert';

/**
 * Explains why a secret was not imported into a wallet with a social login: unless backed up, it would exist only on
 * this phone.
 */
export function describeBackupFailure(error: unknown): AlertContent | undefined {
  if (!isSocialError(error)) return undefined;
  const isEnded = isLoginEndedError(error);
  return {
    title: strings('import_new_secret_recovery_phrase.backup_failed_title'),
    message: strings(`import_new_secret_recovery_phrase.${isEnded ? 'login_ended' : 'backup_failed'}`),
  };
}
