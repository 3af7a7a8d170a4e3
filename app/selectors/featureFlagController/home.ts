import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

export const BRAZE_BANNER_HOME_FLAG_KEY = 'brazeBannerHomeMinVersion';

const selectGate = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

export const selectWhatsHappeningEnabled = selectGate('aiSocialWhatsHappeningEnabled');
export const selectMarketInsightsEnabled = selectGate('aiSocialMarketAnalysisEnabled');
export const selectMarketInsightsPerpsEnabled = selectGate('aiSocialMarketInsightsPerpsEnabled');
export const selectHomepageDiscoveryPillsEnabled = selectGate('homeDiscoveryPills');

export const selectBrazeBannerHomeFlag = selectGate(BRAZE_BANNER_HOME_FLAG_KEY);
export const selectCarouselBannersFlag = (state: RootState) => Boolean(selectRemoteFeatureFlags(state).carouselBanners);
export const selectContentfulCarouselEnabledFlag = (state: RootState) =>
  Boolean(selectRemoteFeatureFlags(state).contentfulCarouselEnabled);
