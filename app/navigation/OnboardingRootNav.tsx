import { OnboardingNav } from '~/screens/Onboarding/routes';
import { createStack } from '~/util/navigation/createStack';
import { RouteNames } from './routes';

/** The way into a wallet, with what it opens over itself. */
export const OnboardingRootNav = createStack({
  [RouteNames.ONBOARDING.NAV]: { getComponent: () => OnboardingNav },
});
