import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { OnboardingMainStep } from './OnboardingMainStep';

/** The screens for joining. They are unmounted when the user leaves the tab. */
export const OnboardingNavigator = createStack({
  [RouteNames.REWARDS_ONBOARDING_INTRO]: { getComponent: () => OnboardingMainStep },
});
