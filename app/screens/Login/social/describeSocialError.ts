/*
 * Turns a failure of a social login into one text for the user, and tells other code whether a
 * failure is of this kind. Specific causes are tested first; what matches none of them is reported
 * as an unreachable or a failed backup.
 */
import {
  isLoginEndedError,
  isUnreachableError,
  SeedlessOnboardingControllerErrorMessage as Messages,
  RecoveryError,
} from '@nembra/seedless-onboarding-controller';
import { containsErrorMessage, SeedlessOnboardingControllerErrorType } from '~/core/Authentication';
import { strings } from '~/locales/i18n';

/** Whether the error comes from the backup behind a social login, or from its password. */
export const isSocialError = (error: unknown): boolean => containsErrorMessage(error, 'SeedlessOnboardingController');

/** Explains an error with a social login's password to the user. */
export function describeSocialError(error: unknown): string {
  const has = (text: string) => containsErrorMessage(error, text);
  if (has(SeedlessOnboardingControllerErrorType.PasswordRecentlyUpdated)) return strings('login.password_replaced');
  if (has(Messages.IncorrectPassword)) return strings('login.invalid_password');
  if (has(Messages.TooManyAttempts)) return describeWait(findWaitSeconds(error));
  if (isLoginEndedError(error)) return strings('login.login_expired');
  return strings(isUnreachable(error) ? 'login.backup_unreachable' : 'login.backup_failed');
}

function describeWait(seconds: number): string {
  // Longer waits are rounded up to whole minutes, so 90 stays 90 seconds but 91 becomes 2 minutes,
  // and nobody is told to return too early.
  if (seconds <= 90) return strings('login.wait_seconds', { count: seconds });
  return strings('login.wait_minutes', { count: Math.ceil(seconds / 60) });
}

function findWaitSeconds(error: unknown): number {
  // The wait may sit on a wrapped error, so the causes are followed to the first RecoveryError
  // whose wait is not zero. Without one, 60 seconds are assumed.
  for (let cause = error; cause instanceof Error; cause = cause.cause) {
    if (cause instanceof RecoveryError && cause.waitSeconds) return cause.waitSeconds;
  }
  return 60;
}

const isUnreachable = (error: unknown): boolean =>
  isUnreachableError(error) || containsErrorMessage(error, Messages.CouldNotRecoverPassword);
