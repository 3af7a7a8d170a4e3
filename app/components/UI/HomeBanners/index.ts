export { GrowthBannerSection, useHomeGrowthBanner } from './GrowthBannerSection';
