export { formatAnalyticsAppVersion, getAnalyticsAppVersion } from './appVersion';
export {
  addItemToChainIdList,
  type ChainIdListTrait,
  getConfiguredCaipChainIds,
  removeItemFromChainIdList,
} from './chainIdTraits';
export { generateDeviceAnalyticsMetaData } from './deviceMetaData';
export { UserProfileProperty, UserSettingsAnalyticsMetaData } from './userProfile';
