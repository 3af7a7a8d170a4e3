import type { AuthenticationType } from '~/constants/authentication';
import type { BiometricKind } from '~/platform/biometrics/types';

export type AuthData = {
  currentAuthType: AuthenticationType;
  /** Undefined when the phone offers no biometry. */
  availableBiometryType?: BiometricKind;
};

export type NewWalletAuthData = Pick<AuthData, 'currentAuthType'> & {
  /** The wallet is created behind a social login, which has already succeeded. */
  oauth2Login?: boolean;
};

export type PasswordChange = {
  oldPassword: string;
  newPassword: string;
  /** How the new password is stored. */
  authType: AuthenticationType;
};

export type LoginSettings = { osAuthEnabled: boolean; allowLoginWithRememberMe: boolean };

/** What the phone and the settings allow. */
export type AuthCapabilities = {
  availableBiometryType?: BiometricKind;
  isPasscodeSet: boolean;
  /** The type by which the phone can release the password; absent when it has neither biometry nor a passcode. */
  osAuthType?: AuthenticationType;
  /** The type that the settings select. */
  authType: AuthenticationType;
};

/** One question whether the password is outdated, which all steps of an unlock share. */
export type OutdatedCheck = {
  /** Undefined until there is an answer. */
  isOutdated?: boolean;
  /** The reason for a missing answer, if it is that the login has ended. */
  endedLogin?: unknown;
};

export type UnlockOptions = {
  /** The typed password; without one the stored password is used. */
  password?: string;
  /** The answer to `askIsPasswordOutdated`, if the caller has asked already. */
  outdatedCheck?: OutdatedCheck;
  /** Receives the stored password, so that a backup can be tried without a second prompt for the owner. */
  onPasswordReleased?: (password: string) => void;
};

export type LockOptions = {
  /** If false, the remember-me setting is switched off. */
  allowRememberMe?: boolean;
  /** Whether to delete the stored password. */
  reset?: boolean;
  /** Passed on to the login screen. */
  locked?: boolean;
  navigateToLogin?: boolean;
};

/** The operations for a wallet that is backed up behind a social login. For other wallets most of them do nothing. */
export type SeedlessAuthentication = {
  /** Creates a wallet whose phrase is backed up under the password. The social login must have been made. */
  createAndBackupSeedPhrase(password: string): Promise<void>;
  /** Restores the wallet, with every phrase and key, from its password. The social login must have been made. */
  rehydrateSeedPhrase(password: string): Promise<void>;
  /** Imports every backed-up secret that this device lacks into the vault. */
  syncSeedPhrases(): Promise<void>;
  importSeedlessMnemonicToVault(phrase: string): Promise<string>;
  addNewPrivateKeyBackup(privateKey: string, keyringId: string, createBackup?: boolean): Promise<void>;
  /** Unlocks the wallet with a password that was changed on another device. */
  syncPasswordAndUnlockWallet(globalPassword: string): Promise<void>;
  checkIsSeedlessPasswordOutdated(options?: { skipCache?: boolean; captureSentryError?: boolean }): Promise<boolean>;
  checkAndShowSeedlessPasswordOutdatedModal(isWanted: boolean): Promise<void>;
  runSeedlessOnboardingMigrations(): Promise<void>;
  changePassword(change: PasswordChange): Promise<AuthenticationType>;
};
