/*
 * Sets up the test that decides whether the buy action of top traders opens Quick Buy or Swaps.
 * Its group goes out with one screen view and two click events, with no condition on their
 * properties.
 */
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping, ABTestExposureOptions } from '../types';

export const TOP_TRADERS_BUY_ACTION_AB_KEY = 'socialAiTSA901AbtestTopTradersBuyAction';

export const TopTradersBuyActionVariant = { Control: 'control', Treatment: 'treatment' } as const;

/**
 * Keep these keys equal to the values of `TopTradersBuyActionVariant`, from which the valid groups
 * are read.
 */
export const TOP_TRADERS_BUY_ACTION_VARIANTS = {
  control: { openSwaps: false },
  treatment: { openSwaps: true },
} as const;

export const TOP_TRADERS_BUY_ACTION_EXPOSURE_METADATA: ABTestExposureOptions = {
  experimentName: 'Top Traders Buy Action',
  variationNames: { control: 'Buy opens Quick Buy', treatment: 'Buy opens Swaps' },
};

export const TOP_TRADERS_BUY_ACTION_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: TOP_TRADERS_BUY_ACTION_AB_KEY,
  validVariants: Object.values(TopTradersBuyActionVariant),
  eventNames: [
    EVENT_NAME.SOCIAL_FOLLOW_TRADING_TOKEN_SCREEN_VIEWED,
    EVENT_NAME.SOCIAL_FOLLOW_TRADING_TOKEN_CTA_CLICKED,
    EVENT_NAME.SOCIAL_TRADER_FEED_ITEM_TRADE_CLICKED,
  ],
};
