export { type BannerProperty, type BannerRecord, readProperty } from './bannerSchema';
export {
  addBannerListener,
  clearBrazeUser,
  getBannerForPlacement,
  hasMarketing,
  refreshBrazeBanners,
  setBrazeUser,
} from './marketing';
