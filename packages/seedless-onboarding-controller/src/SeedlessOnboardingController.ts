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
  authConnectionId: kept,
  groupedAuthConnectionId: kept,
  encryptedSeedlessEncryptionKey: personal,
  encryptedKeyringEncryptionKey: personal,
  authPubKey: personal,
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

  /** Opens the keys of the backup. Without a social login there are none. */
  async submitPassword(_password: string): Promise<void> {
    this.#requireNoVault();
  }

  async setLocked(): Promise<void> {
    this.#requireNoVault();
  }

  async revokePendingRefreshTokens(): Promise<void> {
    this.#requireNoVault();
  }

  /** Ends the wallet's tie to the social login. */
  clearState(): void {
    this.update(() => getInitialSeedlessOnboardingControllerStateWithDefaults());
  }

  #requireNoVault(): void {
    if (this.state.vault) throw new Error('SeedlessOnboardingController - Social logins are not supported');
  }
}
