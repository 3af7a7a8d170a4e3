import { isUnreachableError } from '@nembra/seedless-onboarding-controller';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/**
 * Explains that no wallet was created because its backup could not be made. The user can try again on the same screen.
 * Returns whether this was the reason.
 */
export function tellOfUnreachableBackup(navigation: NavigationReference, error: unknown): boolean {
  if (!isUnreachableError(error)) return false;
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('wallet_creation_error.title'),
    description: strings('login.backup_unreachable'),
    primaryButtonLabel: strings('onboarding.login_failed_confirm'),
  });
  return true;
}
