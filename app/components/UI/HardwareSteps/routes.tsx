import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { HardwareStepsView } from './HardwareStepsView';

export const HARDWARE_STEPS_SCREENS: ScreenTable = {
  [RouteNames.BRIDGE.HARDWARE_STEPS]: { getComponent: () => HardwareStepsView },
};
