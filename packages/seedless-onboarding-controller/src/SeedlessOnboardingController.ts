import { BaseController } from '@nembra/controller-host';
import type { SeedlessOnboardingControllerMessenger, SeedlessOnboardingControllerState } from './types';

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const personal = { ...kept, includeInStateLogs: false, includeInDebugSnapshot: false };

const metadata = {
  vault: personal,
  socialBackupsMetadata: personal,
  isSeedlessOnboardingUserAuthenticated: kept,
  migrationVersion: kept,
  authConnection: kept,
  userId: personal,
  socialLoginEmail: personal,
  passwordOutdatedCache: kept,
};

export const getInitialSeedlessOnboardingControllerStateWithDefaults = (
  state: Partial<SeedlessOnboardingControllerState> = {},
): SeedlessOnboardingControllerState => ({
  socialBackupsMetadata: [],
  isSeedlessOnboardingUserAuthenticated: false,
  migrationVersion: 0,
  ...state,
});

/** Tells whether, and how, the wallet is backed up behind a social login. No such login can be made yet. */
export class SeedlessOnboardingController extends BaseController<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerState,
  SeedlessOnboardingControllerMessenger
> {
  constructor({
    messenger,
    state,
  }: {
    messenger: SeedlessOnboardingControllerMessenger;
    state?: Partial<SeedlessOnboardingControllerState>;
  }) {
    super({
      name: 'SeedlessOnboardingController',
      metadata,
      messenger,
      state: getInitialSeedlessOnboardingControllerStateWithDefaults(state),
    });
  }

  /** Ends the wallet's tie to the social login. */
  clearState(): void {
    this.update(() => getInitialSeedlessOnboardingControllerStateWithDefaults());
  }
}
