export { getNetworkBadgeSource, isAssetSupportActivation, isWalletAssetTestNetwork } from './assetChains';
export { assetToToken, formatAssetAmount } from './assetToToken';
export {
  formatSignedPercent,
  getFormattedAmountChange,
  getFormattedPercentageChange,
  getFormattedValuePrice,
  getPercentageTextColor,
  getSignedPercentColor,
} from './changeTexts';
export { computeBuySourceToken } from './computeBuySourceToken';
export { describeUnverifiedToken } from './describeUnverifiedToken';
export { type AssetNavigationParams, getAssetNavigationParams, type TrendingAsset } from './getAssetNavigationParams';
export {
  compareFiatBalanceWithPriority,
  DEFAULT_TOKEN_SORT_CONFIG,
  getAssetKeyText,
  mergeStakedSortAndDedupeAssets,
  NAME_TOKEN_SORT_CONFIG,
  sortAssets,
  sortAssetsWithPriority,
} from './sortAssets';
export { isExploreTokenDetailsSource, TokenDetailsSource, type TokenRecord } from './TokenRecord';
export {
  compareTokenIds,
  getCaipAssetIdForToken,
  getMaybeHexChainId,
  getNativeAssetId,
  isSwapsNativeAsset,
  isTradableToken,
  resolveBuyAssetId,
  tokenListToArray,
} from './tokenIds';
export { getTokenAvatarUrl, getTrendingTokenImageUrl } from './tokenImageUrls';
export { isKusdToken, isPosingAsCoin } from './tokenKinds';
export type * from './types';
