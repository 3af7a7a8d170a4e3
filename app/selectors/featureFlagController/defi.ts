import { isObject } from '@nembra/primitives';
import { createSelector } from 'reselect';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { DEFAULT_FEATURE_FLAG_VALUES, FeatureFlagNames } from '~/util/remoteFeatureFlag';
import { selectRemoteFeatureFlags } from './index';

export const selectDefiControllerV2Enabled = createSelector([selectRemoteFeatureFlags], (flags): boolean => {
  const flag: unknown = flags[FeatureFlagNames.defiControllerV2] ?? DEFAULT_FEATURE_FLAG_VALUES.defiControllerV2;
  return isObject(flag) && Boolean(flag.enabled);
});

export const selectAssetsDefiPositionsEnabled = createSelector([selectRemoteFeatureFlags], (flags): boolean =>
  Boolean(flags[FeatureFlagNames.assetsDefiPositionsEnabled] ?? DEFAULT_FEATURE_FLAG_VALUES.assetsDefiPositionsEnabled),
);

/** At most one of the two versions of the section is shown. */
export const selectDeFiPositionsSectionEnabled = createSelector(
  [selectAssetsDefiPositionsEnabled, selectBasicFunctionalityEnabled, selectDefiControllerV2Enabled],
  (isFlagOn, isBasicFunctionalityOn, isV2) => isFlagOn && isBasicFunctionalityOn && !isV2,
);

export const selectDeFiPositionsV2SectionEnabled = createSelector(
  [selectDefiControllerV2Enabled, selectBasicFunctionalityEnabled],
  (isV2, isBasicFunctionalityOn) => isV2 && isBasicFunctionalityOn,
);
