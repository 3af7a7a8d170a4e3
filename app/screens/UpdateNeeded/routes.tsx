import type { ScreenTable } from '~/util/navigation/createStack';
import { OTAUpdatesModal } from './OTAUpdatesModal';
import { UpdateNeeded } from './UpdateNeeded';

export const UPDATE_SCREENS: ScreenTable = {
  UpdateNeeded: { getComponent: () => UpdateNeeded, options: { gestureEnabled: false } },
};

export const UPDATE_SHEETS: ScreenTable = {
  OTAUpdatesModal: { getComponent: () => OTAUpdatesModal },
};
