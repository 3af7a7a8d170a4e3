import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { ActivityDetailsScreen } from './ActivityDetailsScreen';
import { PredictAddFundsModal } from './PredictAddFundsModal';
import { PredictUnavailableModal } from './PredictUnavailableModal';

const { ACTIVITY_DETAIL, MODALS } = RouteNames.PREDICT;

/** The sheets that can open over any screen of the feature. */
export const PredictModalStack = createStack(
  {
    [MODALS.UNAVAILABLE]: { getComponent: () => PredictUnavailableModal },
    [MODALS.ADD_FUNDS_SHEET]: { getComponent: () => PredictAddFundsModal },
    [ACTIVITY_DETAIL]: { getComponent: () => ActivityDetailsScreen },
  },
  asSheet,
);
