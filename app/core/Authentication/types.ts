import type { AuthenticationType } from '~/constants/authentication';
import type { BiometricKind } from '~/platform/biometrics/types';

export type AuthData = {
  currentAuthType: AuthenticationType;
  /** Empty when the phone offers none. */
  availableBiometryType?: BiometricKind;
};

export type NewWalletAuthData = Pick<AuthData, 'currentAuthType'> & {
  /** The wallet is made behind a social login, which has succeeded before. */
  oauth2Login?: boolean;
};

export type PasswordChange = {
  oldPassword: string;
  newPassword: string;
  /** How the new one is to be kept. */
  authType: AuthenticationType;
};

export type LoginSettings = { osAuthEnabled: boolean; allowLoginWithRememberMe: boolean };

/** What the phone and the settings allow. */
export type AuthCapabilities = {
  availableBiometryType?: BiometricKind;
  isPasscodeSet: boolean;
  /** The type by which the phone can release the password; absent when it has neither biometry nor a passcode. */
  osAuthType?: AuthenticationType;
  /** The type that the settings ask for. */
  authType: AuthenticationType;
};

export type UnlockOptions = {
  /** The typed password; without one the stored password is used. */
  password?: string;
  /** Hears the stored password, so that a backup can be tried without asking the owner twice. */
  onPasswordReleased?: (password: string) => void;
};

export type LockOptions = {
  /** False switches the remember-me setting off. */
  allowRememberMe?: boolean;
  /** Delete the stored password. */
  reset?: boolean;
  /** Told to the login screen. */
  locked?: boolean;
  navigateToLogin?: boolean;
};

/** What the service does for a wallet that is backed up behind a social login. Without one most of it does nothing. */
export type SeedlessAuthentication = {
  /** A new wallet whose phrase is backed up under the password. The login has been made before. */
  createAndBackupSeedPhrase(password: string): Promise<void>;
  /** Gets the wallet back, with every phrase and key, from the login that was made before and its password. */
  rehydrateSeedPhrase(password: string): Promise<void>;
  /** Brings every backed-up secret that this device lacks into the vault. */
  syncSeedPhrases(): Promise<void>;
  importSeedlessMnemonicToVault(phrase: string): Promise<string>;
  addNewPrivateKeyBackup(privateKey: string, keyringId: string, createBackup?: boolean): Promise<void>;
  /** Opens the wallet with a password that was changed on another device. */
  syncPasswordAndUnlockWallet(globalPassword: string): Promise<void>;
  checkIsSeedlessPasswordOutdated(options?: { skipCache?: boolean; captureSentryError?: boolean }): Promise<boolean>;
  checkAndShowSeedlessPasswordOutdatedModal(isWanted: boolean): Promise<void>;
  runSeedlessOnboardingMigrations(): Promise<void>;
  changePassword(change: PasswordChange): Promise<AuthenticationType>;
};
