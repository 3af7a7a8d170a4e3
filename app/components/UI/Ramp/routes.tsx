import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { Checkout } from './checkout/Checkout';

export const RAMP_SCREENS: ScreenTable = {
  [RouteNames.RAMP.CHECKOUT]: { getComponent: () => Checkout },
};
