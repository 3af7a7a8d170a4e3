import type { RootState } from '~/store/types';

const selectSeedlessOnboardingControllerState = (state: RootState) =>
  state.engine?.backgroundState.SeedlessOnboardingController;

export const selectSeedlessOnboardingUserId = (state: RootState) =>
  selectSeedlessOnboardingControllerState(state)?.userId;

export const selectSeedlessOnboardingUserEmail = (state: RootState) =>
  selectSeedlessOnboardingControllerState(state)?.socialLoginEmail;

export const selectSeedlessOnboardingAuthConnection = (state: RootState) =>
  selectSeedlessOnboardingControllerState(state)?.authConnection;

/** Whether the wallet was created with a social login. */
export const selectSeedlessOnboardingLoginFlow = (state: RootState): boolean =>
  (selectSeedlessOnboardingControllerState(state)?.vault ?? null) !== null;

/** Whether the backup behind the social login has the phrase of this keyring, or the imported key of this address. */
export const selectIsSecretBackedUp =
  (keyringId = '') =>
  (state: RootState): boolean =>
    selectSeedlessOnboardingControllerState(state)?.socialBackupsMetadata?.some(
      (record) => record.keyringId?.toLowerCase() === keyringId.toLowerCase(),
    ) ?? false;

export const selectIsSeedlessPasswordOutdated = (state: RootState): boolean =>
  selectSeedlessOnboardingControllerState(state)?.passwordOutdatedCache?.isExpiredPwd === true;
