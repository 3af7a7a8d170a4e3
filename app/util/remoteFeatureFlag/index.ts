export { isVersionGatedFeatureFlag } from '@nembra/remote-feature-flag-controller';
export {
  FEATURE_FLAGS_API,
  getFeatureFlagAppDistribution,
  getFeatureFlagAppEnvironment,
  isRemoteFeatureFlagOverrideActivated,
} from './client';
export { createGateSelector } from './createGateSelector';
export { DEFAULT_FEATURE_FLAG_VALUES, FeatureFlagNames } from './featureFlagNames';
export { getFeatureFlagValue, parseAllowlistAssets, parseBlockedCountriesEnv } from './parsers';
export {
  isBasicFunctionalityOn,
  NO_FLAGS,
  selectRemoteFeatureFlags,
  selectRemoteFeatureFlagsUnfiltered,
} from './readFlags';
export {
  hasMinimumRequiredVersion,
  isStellarAccountsFeatureEnabled,
  validatedVersionGatedFeatureFlag,
} from './versionGates';
