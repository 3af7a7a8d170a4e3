const on = { enabled: true, minimumVersion: '1.0.0' };

export const homeFlags = {
  aiSocialWhatsHappeningEnabled: on,
  aiSocialMarketAnalysisEnabled: on,
  aiSocialMarketInsightsPerpsEnabled: on,
  homeDiscoveryPills: on,
  carouselBanners: true,
  contentfulCarouselEnabled: true,
};

export const homeFlagScenarios = {
  /** Shows one banner of the marketing service instead of the slides. */
  'home-banner': { brazeBannerHomeMinVersion: on },
  /** The treatment group of all tests on the home. */
  'home-treatments': {
    homeAbtestPerpsPillsEmpty: 'treatment',
    homeAbtestPredictPositionsEmpty: 'treatment',
    homeAbtestDiscoveryPills: 'treatment',
    homeAbtestActionButtonsGrid: 'treatment',
    homeAbtestBalanceBreakdown: 'treatment',
  },
};
