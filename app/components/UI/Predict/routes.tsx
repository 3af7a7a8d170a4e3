import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { addDeviceVerificationCodeScreenOptions as asSheet } from '~/util/navigation/nativeStackOptions';
import { PredictRoot } from './frame/PredictRoot';
import { PredictModalStack } from './modals/PredictModalStack';

const { PREDICT } = RouteNames;

export const PREDICT_SCREENS: ScreenTable = {
  [PREDICT.ROOT]: { getComponent: () => PredictRoot },
  [PREDICT.MODALS.ROOT]: { getComponent: () => PredictModalStack, options: asSheet },
};
