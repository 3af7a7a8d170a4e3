import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping } from '../types';

/** This test changes no screen. Its group is only added to the events of quick buy. */
export const SOCIAL_AI_QUICK_BUY_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: 'socialAiAbtestQuickBuy',
  validVariants: ['control', 'treatment'],
  eventNames: [
    EVENT_NAME.QUICK_BUY_OPENED,
    EVENT_NAME.QUICK_BUY_INTERACTED,
    EVENT_NAME.QUICK_BUY_SUBMITTED,
    EVENT_NAME.QUICK_BUY_COMPLETED,
    EVENT_NAME.QUICK_BUY_DISMISSED,
  ],
};
