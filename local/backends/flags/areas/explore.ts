export const exploreFlagScenarios = {
  /** The treatment group of the tests in Explore and in the swap screen's suggestions. */
  'explore-treatments': { exploreAbtestQuickBuy: 'treatment', swapsAbtestDiscoveryFeedRevamp: 'treatment' },
};
