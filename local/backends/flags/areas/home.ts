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
  /** One banner of the marketing service in the place of the slides. */
  'home-banner': { brazeBannerHomeMinVersion: on },
  /** The second form of all that the home tries out. */
  'home-treatments': {
    homeAbtestPerpsPillsEmpty: 'treatment',
    homeAbtestPredictPositionsEmpty: 'treatment',
    homeAbtestDiscoveryPills: 'treatment',
    homeAbtestActionButtonsGrid: 'treatment',
    homeAbtestBalanceBreakdown: 'treatment',
  },
};
