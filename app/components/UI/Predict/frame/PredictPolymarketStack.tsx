/*
 * Maps the polymarket route names to their screens. Each component is handed over through a
 * function, so it is read when that function is called, not while this module is evaluated. The
 * order screens come last and would replace an entry with the same name.
 */
import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { MarketDetailsScreen } from '../details/MarketDetailsScreen';
import { ORDER_SCREENS } from '../entry/orderScreens';
import { PredictFeedScreen } from '../feeds/PredictFeedScreen';
import { PredictPositionsView } from '../positions/PredictPositionsView';
import { PredictMarketListRoute } from './PredictMarketListRoute';

const { PREDICT } = RouteNames;

/** The screens of the first venue. */
export const PredictPolymarketStack = createStack({
  [PREDICT.MARKET_LIST]: { getComponent: () => PredictMarketListRoute },
  [PREDICT.FEED]: { getComponent: () => PredictFeedScreen },
  [PREDICT.MARKET_DETAILS]: { getComponent: () => MarketDetailsScreen },
  [PREDICT.POSITIONS]: { getComponent: () => PredictPositionsView },
  ...ORDER_SCREENS,
});
