import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { Checkout } from './checkout/Checkout';
import { EligibilityFailedModal, RampsServiceDisruptionModal, RampUnsupportedModal } from './notices/notices';

const { RAMP, SHEET } = RouteNames;

/** Notices that lie over any screen. */
export const RAMP_SHEETS: ScreenTable = {
  [SHEET.ELIGIBILITY_FAILED_MODAL]: { getComponent: () => EligibilityFailedModal },
  [SHEET.RAMPS_SERVICE_DISRUPTION_MODAL]: { getComponent: () => RampsServiceDisruptionModal },
  [SHEET.UNSUPPORTED_REGION_MODAL]: { getComponent: () => RampUnsupportedModal },
};

export const RAMP_SCREENS: ScreenTable = {
  [RAMP.CHECKOUT]: { getComponent: () => Checkout },
};
