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

export const selectIsSeedlessPasswordOutdated = (state: RootState): boolean =>
  selectSeedlessOnboardingControllerState(state)?.passwordOutdatedCache?.isExpiredPwd === true;
