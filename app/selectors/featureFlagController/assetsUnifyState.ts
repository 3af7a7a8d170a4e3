import { createSelector } from 'reselect';
import { selectRemoteFeatureFlags } from '.';

export const ASSETS_UNIFY_STATE_FLAG = 'assetsUnifyState';
export const ASSETS_UNIFY_STATE_FEATURE_VERSION_1 = '1';

type AssetsUnifyStateFlag = {
  enabled?: unknown;
  featureVersion?: unknown;
  tracesEnabled?: unknown;
  deprecatedControllers?: unknown;
};

export function isAssetsUnifyStateFeatureEnabled(flagValue: unknown, version = ASSETS_UNIFY_STATE_FEATURE_VERSION_1) {
  const { enabled, featureVersion } = fieldsOf(flagValue);
  return Boolean(enabled) && featureVersion === version;
}

export function isAssetsUnifyStateTracesEnabled(flagValue: unknown, version = ASSETS_UNIFY_STATE_FEATURE_VERSION_1) {
  return isAssetsUnifyStateFeatureEnabled(flagValue, version) && fieldsOf(flagValue).tracesEnabled === true;
}

/** Whether the flag lists a controller as deprecated. This applies even while the feature is off. */
export function getIsDeprecatedController(flagValue: unknown, controllerName: string): boolean {
  const { deprecatedControllers } = fieldsOf(flagValue);
  return Array.isArray(deprecatedControllers) && deprecatedControllers.includes(controllerName);
}

export const selectIsAssetsUnifyStateEnabled = createSelector(selectRemoteFeatureFlags, (flags) =>
  isAssetsUnifyStateFeatureEnabled(flags[ASSETS_UNIFY_STATE_FLAG]),
);

export const selectIsAssetsUnifyStateTracesEnabled = createSelector(selectRemoteFeatureFlags, (flags) =>
  isAssetsUnifyStateTracesEnabled(flags[ASSETS_UNIFY_STATE_FLAG]),
);

export const selectIsControllerDeprecated = (controllerName: string) =>
  createSelector(selectRemoteFeatureFlags, (flags) =>
    getIsDeprecatedController(flags[ASSETS_UNIFY_STATE_FLAG], controllerName),
  );

function fieldsOf(flagValue: unknown): AssetsUnifyStateFlag {
  return typeof flagValue === 'object' && flagValue !== null ? flagValue : {};
}
