import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/** Returns to the login choice when the social login has expired before a wallet exists. Returns whether it had. */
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
