import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { OnboardingMainStep } from './OnboardingMainStep';

/** The way to become a member. It lives only while its tab is selected. */
export const OnboardingNavigator = createStack({
  [RouteNames.REWARDS_ONBOARDING_INTRO]: { getComponent: () => OnboardingMainStep },
});
