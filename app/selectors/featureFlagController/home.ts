import type { RootState } from '~/store/types';
import { createGateSelector, selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';

export const BRAZE_BANNER_HOME_FLAG_KEY = 'brazeBannerHomeMinVersion';

export const selectWhatsHappeningEnabled = createGateSelector('aiSocialWhatsHappeningEnabled');
export const selectMarketInsightsEnabled = createGateSelector('aiSocialMarketAnalysisEnabled');
export const selectMarketInsightsPerpsEnabled = createGateSelector('aiSocialMarketInsightsPerpsEnabled');
export const selectHomepageDiscoveryPillsEnabled = createGateSelector('homeDiscoveryPills');

export const selectBrazeBannerHomeFlag = createGateSelector(BRAZE_BANNER_HOME_FLAG_KEY);
export const selectCarouselBannersFlag = (state: RootState) => Boolean(selectRemoteFeatureFlags(state).carouselBanners);
export const selectContentfulCarouselEnabledFlag = (state: RootState) =>
  Boolean(selectRemoteFeatureFlags(state).contentfulCarouselEnabled);
