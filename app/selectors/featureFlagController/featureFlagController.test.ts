import { expect, it } from 'vitest';
import type { RootState } from '~/store/types';
import {
  selectAndroidMinimumAPI,
  selectFeatureFlagThresholdGroups,
  selectIsSolanaTestnetEnabled,
  selectLegacyIosGoogleConfigEnabled,
  selectMobileMinimumVersions,
  selectRemoteFeatureFlags,
  selectRemoteFeatureFlagsUnfiltered,
} from './index';

const stateWith = (remoteFeatureFlags: object, settings?: { basicFunctionalityEnabled: boolean }) =>
  ({
    engine: {
      backgroundState: { RemoteFeatureFlagController: { remoteFeatureFlags, featureFlagThresholdGroups: { a: 'b' } } },
    },
    settings,
  }) as unknown as RootState;

it('ignores all flags while basic functionality is off', () => {
  const flags = { solanaTestnetsEnabled: 'yes', legacyIosGoogleConfigEnabled: 0 };
  const on = stateWith(flags, { basicFunctionalityEnabled: true });
  const off = stateWith(flags, { basicFunctionalityEnabled: false });
  expect(selectRemoteFeatureFlags(on)).toBe(flags);
  expect(selectRemoteFeatureFlags(stateWith(flags))).toBe(flags);
  expect(selectIsSolanaTestnetEnabled(on)).toBe('yes');
  expect([on, off].map(selectLegacyIosGoogleConfigEnabled)).toEqual([false, true]);
  expect(selectRemoteFeatureFlags(off)).toEqual({});
  expect(selectRemoteFeatureFlags(off)).toBe(selectRemoteFeatureFlags(off));
  expect(selectFeatureFlagThresholdGroups(off)).toEqual({});
  expect(selectRemoteFeatureFlagsUnfiltered(off)).toBe(flags);
  expect(selectRemoteFeatureFlags({} as RootState)).toEqual({});
});

it('uses the minimum versions only if they are complete', () => {
  const complete = { appMinimumBuild: 1, appleMinimumOS: 2, androidMinimumAPIVersion: 3 };
  expect(selectAndroidMinimumAPI(stateWith({ mobileMinimumVersions: complete }))).toBe(3);
  const { appleMinimumOS, ...incomplete } = complete;
  expect(selectMobileMinimumVersions(stateWith({ mobileMinimumVersions: incomplete }))).toEqual({
    appMinimumBuild: 1243,
    appleMinimumOS: 6,
    androidMinimumAPIVersion: 21,
  });
});
