export { type BannerProperty, type BannerRecord, readProperty } from './bannerSchema';
export { isAllowedBrazeDeeplink } from './isAllowedBrazeDeeplink';
export {
  addBannerListener,
  clearBrazeUser,
  getBannerForPlacement,
  hasMarketing,
  refreshBrazeBanners,
  setBrazeUser,
} from './marketing';
