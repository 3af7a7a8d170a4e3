import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/** Leads back to the logins when the present one has run out before there was a wallet. Tells whether it has. */
export function tellOfEndedLogin(navigation: NavigationReference, error: unknown): boolean {
  if (!isLoginEndedError(error)) return false;
  navigation.goBack();
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('onboarding.login_ended'),
    description: strings('onboarding.login_ended_description'),
    primaryButtonLabel: strings('onboarding.login_failed_confirm'),
  });
  return true;
}
