import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { HardwareStepsView } from './HardwareStepsView';

export const HARDWARE_STEPS_SCREENS: ScreenTable = {
  [RouteNames.BRIDGE.HARDWARE_STEPS]: { getComponent: () => HardwareStepsView },
};

/** The steps as a sheet, to open above another sheet or a confirmation. */
export const HARDWARE_STEPS_SHEETS: ScreenTable = {
  [RouteNames.SHEET.HARDWARE_STEPS]: { getComponent: () => HardwareStepsView },
};
