import { OnboardingNav } from '~/screens/Onboarding/routes';
import { createStack } from '~/util/navigation/createStack';
import { RouteNames } from './routes';

/** The onboarding screens, and the sheets that open above them. */
export const OnboardingRootNav = createStack({
  [RouteNames.ONBOARDING.NAV]: { getComponent: () => OnboardingNav },
});
