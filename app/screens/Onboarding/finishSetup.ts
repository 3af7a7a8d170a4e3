import type { AccountType, OnboardingSuccessFlow } from '~/constants/onboarding';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { analytics } from '~/util/analytics';

type Navigation = Pick<NavigationReference, 'reset'>;

/** Removes all setup screens that hold a phrase or a password, and asks about analytics if they are off. */
export function finishSetup(
  navigation: Navigation,
  successFlow: OnboardingSuccessFlow,
  accountType: AccountType,
): void {
  if (analytics.isEnabled()) resetToSuccess(navigation, successFlow);
  else navigation.reset({ routes: [{ name: 'OptinMetrics', params: { successFlow, accountType } }] });
}

export function resetToSuccess(navigation: Navigation, successFlow: OnboardingSuccessFlow | undefined): void {
  const { SUCCESS_FLOW, SUCCESS } = RouteNames.ONBOARDING;
  navigation.reset({ routes: [{ name: SUCCESS_FLOW, params: { screen: SUCCESS, params: { successFlow } } }] });
}
