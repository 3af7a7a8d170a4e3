export const exploreFlagScenarios = {
  /** The second form of what Explore and the swap screen's suggestions try out. */
  'explore-treatments': { exploreAbtestQuickBuy: 'treatment', swapsAbtestDiscoveryFeedRevamp: 'treatment' },
};
