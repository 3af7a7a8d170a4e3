import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { PredictEventScreen } from './PredictEventScreen';
import { PredictNextFeedScreen } from './PredictNextFeedScreen';
import { PredictNextHome } from './PredictNextHome';

const { NEXT } = RouteNames.PREDICT;

/** The screens of the second venue. */
export const PredictNextVenueStack = createStack({
  [NEXT.HOME]: { getComponent: () => PredictNextHome },
  [NEXT.FEED]: { getComponent: () => PredictNextFeedScreen },
  [NEXT.EVENT]: { getComponent: () => PredictEventScreen },
});
