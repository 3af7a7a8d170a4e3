/*
 * Reads the device sync state, with the controller's default state standing in while there is
 * none, and works out whether device sync is switched on.
 */
import { defaultQrSyncControllerState } from '@nembra/qr-sync-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { FeatureFlagNames, selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

/** The lowest version of the app that supports this sync. */
export const ADD_DEVICE_SYNC_MINIMUM_VERSION = '1.0.0';

export const selectQrSyncControllerState = (state: RootState) =>
  state.engine.backgroundState.QrSyncController ?? defaultQrSyncControllerState;

export const selectAddDeviceSyncEnabled = createSelector([selectRemoteFeatureFlags], (flags): boolean => {
  const flag = flags[FeatureFlagNames.addDeviceSyncEnabled];
  // A plain boolean decides by itself. Other values go through the version check, and a null or
  // undefined result counts as off.
  return typeof flag === 'boolean' ? flag : (validatedVersionGatedFeatureFlag(flag) ?? false);
});
