import {
  selectIsAccountSyncingEnabled,
  selectIsBackupAndSyncEnabled,
  selectIsContactSyncingEnabled,
  selectIsSignedIn,
  selectNeedsProfilePairing,
  selectSessionCount,
} from '~/selectors/identity';
import { selectHDKeyrings, selectIsUnlocked } from '~/selectors/keyringController';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';

/** Whether the wallet is unlocked and the user allows outside services. */
export const selectMayUseProfile = (state: RootState) =>
  selectBasicFunctionalityEnabled(state) && selectIsUnlocked(state) && selectCompletedOnboarding(state);

/** A newly imported recovery phrase has no profile yet. */
export const selectNeedsPairing = (state: RootState) =>
  selectNeedsProfilePairing(state) || selectHDKeyrings(state).length > selectSessionCount(state);

const selectMaySync = (state: RootState) =>
  selectMayUseProfile(state) && selectIsSignedIn(state) && selectIsBackupAndSyncEnabled(state);

export const selectShouldSyncAccounts = (state: RootState) =>
  selectMaySync(state) && selectIsAccountSyncingEnabled(state);
export const selectShouldSyncContacts = (state: RootState) =>
  selectMaySync(state) && selectIsContactSyncingEnabled(state);
