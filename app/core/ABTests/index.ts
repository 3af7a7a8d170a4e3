export {
  selectFeatureFlagThresholdGroups as getFeatureFlagThresholdGroupsFromState,
  selectRemoteFeatureFlags as getRemoteFeatureFlagsFromState,
} from '~/selectors/featureFlagController';
export * from './assignments';
export * from './enrichWithABTests';
export * from './mappings';
export * from './tests/homepage';
export * from './tests/onboardingInterestQuestionnaire';
export * from './tests/perpsButtonColor';
export * from './tests/topTradersBuyAction';
export type * from './types';
