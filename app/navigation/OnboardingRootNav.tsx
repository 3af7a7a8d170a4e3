import { FirstScreen } from '~/screens/Startup';
import { createStack } from '~/util/navigation/createStack';
import { RouteNames } from './routes';

/** The way into a wallet, with what it opens over itself. */
export const OnboardingRootNav = createStack({
  [RouteNames.ONBOARDING.NAV]: FirstScreen,
});
