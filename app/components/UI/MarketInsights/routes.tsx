import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { MarketInsightsDisclaimerBottomSheet } from './MarketInsightsDisclaimerBottomSheet';
import { MarketInsightsView } from './MarketInsightsView';

export const MARKET_INSIGHTS_SCREENS: ScreenTable = {
  [RouteNames.MARKET_INSIGHTS]: { getComponent: () => MarketInsightsView },
};

export const MARKET_INSIGHTS_SHEETS: ScreenTable = {
  [RouteNames.SHEET.MARKET_INSIGHTS_DISCLAIMER]: { getComponent: () => MarketInsightsDisclaimerBottomSheet },
};
