import {
  getDefaultAuthenticationControllerState,
  getDefaultUserStorageControllerState,
} from '@nembra/profile-sync-controller';
import type { RootState } from '~/store/types';

const signedOut = getDefaultAuthenticationControllerState();
const unchanged = getDefaultUserStorageControllerState();

const selectAuthentication = (state: RootState) => state.engine.backgroundState.AuthenticationController ?? signedOut;
const selectUserStorage = (state: RootState) => state.engine.backgroundState.UserStorageController ?? unchanged;

export const selectIsSignedIn = (state: RootState) => selectAuthentication(state).isSignedIn;

export const selectCanonicalProfileId = (state: RootState): string | undefined =>
  Object.values(selectAuthentication(state).srpSessionData)[0]?.profile.canonicalProfileId;

export const selectNeedsProfilePairing = (state: RootState) => selectAuthentication(state).needsProfilePairing ?? true;

/** The number of recovery phrases that have a profile at the back end. */
export const selectSessionCount = (state: RootState) => Object.keys(selectAuthentication(state).srpSessionData).length;

export const selectIsBackupAndSyncEnabled = (state: RootState) => selectUserStorage(state).isBackupAndSyncEnabled;
export const selectIsBackupAndSyncUpdateLoading = (state: RootState) =>
  selectUserStorage(state).isBackupAndSyncUpdateLoading;
export const selectIsAccountSyncingEnabled = (state: RootState) => selectUserStorage(state).isAccountSyncingEnabled;
export const selectIsContactSyncingEnabled = (state: RootState) => selectUserStorage(state).isContactSyncingEnabled;
