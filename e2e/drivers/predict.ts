import type { Page } from 'playwright-core';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS } from '~/components/UI/Predict/testIds';

const scoreboard = PREDICT_GAME_DETAILS_CONTENT_TEST_IDS.GAME_SCOREBOARD;

/** The home of predictions and the screen of a game. */
export const predictScreens = (page: Page) => ({
  liveCard: (marketId: string) => page.getByTestId(`predict-home-live-now-card-${marketId}-open`),
  homeScore: page.getByTestId(`${scoreboard}-home-score`),
  oldPrices: page.getByTestId('predict-old-prices'),
});
