/*
 * Describes for `enrichWithABTests` how the opening of token details carries this test's group.
 */
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping } from '../types';

export const AMBIENT_PRICE_COLOR_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: 'assetsAmbientPriceColor',
  validVariants: ['control', 'treatment'],
  eventNames: [EVENT_NAME.TOKEN_DETAILS_OPENED],
};
