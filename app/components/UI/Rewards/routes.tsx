import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { EndOfSeasonClaimBottomSheet } from './claims/EndOfSeasonClaimBottomSheet';
import { RewardsClaimBottomSheetModal } from './claims/RewardsClaimBottomSheetModal';
import { FirstPredictionSheet } from './firstPrediction/FirstPredictionSheet';
import { RewardsBottomSheetModal } from './parts/RewardsBottomSheetModal';
import { RewardsSelectSheet } from './parts/RewardsSelectSheet';
import { RewardOptInAccountGroupModal } from './settings/RewardOptInAccountGroupModal';

export { RewardsTab } from './frame/RewardsTab';

const { MODAL } = RouteNames;

export const REWARDS_SHEETS: ScreenTable = {
  [MODAL.REWARDS_CLAIM_BOTTOM_SHEET_MODAL]: { getComponent: () => RewardsClaimBottomSheetModal },
  [MODAL.REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET]: { getComponent: () => EndOfSeasonClaimBottomSheet },
  [MODAL.REWARDS_OPT_IN_ACCOUNT_GROUP]: { getComponent: () => RewardOptInAccountGroupModal },
  [MODAL.REWARDS_BOTTOM_SHEET_MODAL]: { getComponent: () => RewardsBottomSheetModal },
  [MODAL.REWARDS_FIRST_PREDICTION_SHEET]: { getComponent: () => FirstPredictionSheet },
  [MODAL.REWARDS_SELECT_SHEET]: { getComponent: () => RewardsSelectSheet },
};
