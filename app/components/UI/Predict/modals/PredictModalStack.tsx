import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { PredictAddFundsModal } from './PredictAddFundsModal';
import { PredictUnavailableModal } from './PredictUnavailableModal';

const { MODALS } = RouteNames.PREDICT;

/** The sheets that lie over any screen of predictions. */
export const PredictModalStack = createStack(
  {
    [MODALS.UNAVAILABLE]: { getComponent: () => PredictUnavailableModal },
    [MODALS.ADD_FUNDS_SHEET]: { getComponent: () => PredictAddFundsModal },
  },
  asSheet,
);
