import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { RewardsBottomSheetModal } from './parts/RewardsBottomSheetModal';
import { RewardsSelectSheet } from './parts/RewardsSelectSheet';

export { RewardsTab } from './frame/RewardsTab';

const { MODAL } = RouteNames;

export const REWARDS_SHEETS: ScreenTable = {
  [MODAL.REWARDS_BOTTOM_SHEET_MODAL]: { getComponent: () => RewardsBottomSheetModal },
  [MODAL.REWARDS_SELECT_SHEET]: { getComponent: () => RewardsSelectSheet },
};
