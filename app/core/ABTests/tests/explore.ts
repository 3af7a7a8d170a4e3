import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping } from '../types';

export const EXPLORE_QUICK_BUY_AB_KEY = 'exploreAbtestQuickBuy';
/** Whether a token can be bought right from the results of Explore's search. */
export const EXPLORE_QUICK_BUY_VARIANTS = {
  control: { showQuickTradeButton: false },
  treatment: { showQuickTradeButton: true },
} as const;
export const EXPLORE_QUICK_BUY_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: EXPLORE_QUICK_BUY_AB_KEY,
  validVariants: Object.keys(EXPLORE_QUICK_BUY_VARIANTS),
  eventNames: [
    EVENT_NAME.EXPLORE_INTERACTED,
    EVENT_NAME.QUICK_BUY_OPENED,
    EVENT_NAME.QUICK_BUY_SUBMITTED,
    EVENT_NAME.QUICK_BUY_COMPLETED,
  ],
};

/** This test changes no screen. Its group is only added to the events about market news. */
export const WHATS_HAPPENING_EXPLORE_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: 'exploreAbtestWhatsHappening',
  validVariants: ['control', 'treatment'],
  eventNames: [EVENT_NAME.EXPLORE_INTERACTED, EVENT_NAME.WHATS_HAPPENING_INTERACTED],
};

export const SWAP_DISCOVERY_FEED_REVAMP_AB_KEY = 'swapsAbtestDiscoveryFeedRevamp';
/** What the swap screen suggests below its cards when there is room. */
export const SWAP_DISCOVERY_FEED_REVAMP_VARIANTS = {
  control: { mode: 'control' },
  treatment: { mode: 'treatment' },
  empty: { mode: 'empty' },
} as const;
export const SWAP_DISCOVERY_FEED_REVAMP_AB_TEST_ANALYTICS_MAPPING: ABTestAnalyticsMapping = {
  flagKey: SWAP_DISCOVERY_FEED_REVAMP_AB_KEY,
  validVariants: Object.keys(SWAP_DISCOVERY_FEED_REVAMP_VARIANTS),
  eventNames: [EVENT_NAME.EXPLORE_INTERACTED],
};
