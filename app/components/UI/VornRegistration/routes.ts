/*
 * Maps the registration route to its screen, which getComponent hands over when it is called.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { VornRegistrationScreen } from './VornRegistrationScreen';

export const VORN_REGISTRATION_SCREENS: ScreenTable = {
  [RouteNames.VORN_WALLET_REGISTRATION]: { getComponent: () => VornRegistrationScreen },
};
