import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { PredictRoot } from './frame/PredictRoot';

export const PREDICT_SCREENS: ScreenTable = {
  [RouteNames.PREDICT.ROOT]: { getComponent: () => PredictRoot },
};
