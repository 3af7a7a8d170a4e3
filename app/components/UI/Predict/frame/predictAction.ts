/*
 * Describes the homepage button for predictions; it passes no list parameters, so the venue and
 * home flags alone decide which start screen appears.
 */
import type { HomepageAction } from '~/components/UI/Homepage';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';

const { PREDICT } = RouteNames;

/** The button on the wallet's home screen. */
export const predictAction: HomepageAction = {
  isOffered: selectPredictEnabledFlag,
  open: (navigate) => navigate(PREDICT.ROOT, { screen: PREDICT.MARKET_LIST }),
};
