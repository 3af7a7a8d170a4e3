export { fetchTokenAssets } from './fetchTokenAssets';
export { isRestrictedHere, isRestrictedSomewhere, ONDO_RESTRICTED_COUNTRIES } from './isRestrictedHere';
export {
  readTokenAsset,
  requestTokenSecurityForAsset,
  TOKEN_VERDICT_LIFE_MS,
  tokenListSecurityBadgeKeys,
} from './requestTokenSecurityForAsset';
export { getFeatureTags, getResultTypeConfig, isUnsafeResultType, type ResultTypeConfig } from './resultTypes';
export { SecurityBadge } from './SecurityBadge';
export { createSecurityTrustNavDetails, type SecurityTrustParams } from './SecurityTrustScreen';
export { formatCompactSupply, formatFeePercent } from './supply';
export { TokenSecuritySelectorsIDs } from './testIds';
export { type GuardTokenAction, useTokenActionGuard } from './useTokenActionGuard';
export { describeVerdictQuery, useTokenListSecurityBadgeQuery } from './useTokenListSecurityBadgeQuery';
export {
  describeTokenAssetQuery,
  type TokenSecurity,
  useTokenAssetQuery,
  useTokenSecurityData,
} from './useTokenSecurityData';
