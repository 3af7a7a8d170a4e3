import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';
import type { ReduxService } from '~/core/redux/ReduxService';

type RootState = ReturnType<typeof ReduxService.store.getState>;

export const NO_FLAGS: FeatureFlags = Object.freeze({});

/** The flags that features read. None holds while basic functionality is off. */
export const selectRemoteFeatureFlags = (state: RootState): FeatureFlags =>
  isBasicFunctionalityOn(state) ? selectRemoteFeatureFlagsUnfiltered(state) : NO_FLAGS;

/** The same whatever the user's choice about basic functionality. */
export const selectRemoteFeatureFlagsUnfiltered = (state: RootState): FeatureFlags =>
  state.engine?.backgroundState?.RemoteFeatureFlagController?.remoteFeatureFlags ?? NO_FLAGS;

// Before the settings have been restored they count as the default, which is on.
export function isBasicFunctionalityOn({ settings }: RootState): boolean {
  return settings ? Boolean(settings.basicFunctionalityEnabled) : true;
}
