import type { ScreenTable } from '~/util/navigation/createStack';
import { UpdateNeeded } from './UpdateNeeded';

export const UPDATE_SCREENS: ScreenTable = {
  UpdateNeeded: { getComponent: () => UpdateNeeded, options: { gestureEnabled: false } },
};
