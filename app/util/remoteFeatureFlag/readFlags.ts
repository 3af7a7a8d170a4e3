import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import type { ReduxService } from '~/core/redux/ReduxService';

type RootState = ReturnType<typeof ReduxService.store.getState>;

export const NO_FLAGS: FeatureFlags = Object.freeze({});

/** The feature flags; empty while basic functionality is off. */
export const selectRemoteFeatureFlags = (state: RootState): FeatureFlags =>
  isBasicFunctionalityOn(state) ? selectRemoteFeatureFlagsUnfiltered(state) : NO_FLAGS;

/** The feature flags, even while basic functionality is off. */
export const selectRemoteFeatureFlagsUnfiltered = (state: RootState): FeatureFlags =>
  state.engine?.backgroundState?.RemoteFeatureFlagController?.remoteFeatureFlags ?? NO_FLAGS;

// Until the settings are restored, the default applies, which is on.
export function isBasicFunctionalityOn({ settings }: RootState): boolean {
  return settings ? Boolean(settings.basicFunctionalityEnabled) : true;
}
