import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { ReturnToWallet } from '../frame/ReturnToWallet';

const { ONBOARDING } = RouteNames.CARD;

/** The way to a card of one's own, a stack inside the card's main one: a step that is done is replaced in here. */
export const CardOnboardingRoutes = createStack({
  [ONBOARDING.SIGN_UP]: { getComponent: () => ReturnToWallet },
});
