import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { isUnreachableError } from '@nembra/seedless-onboarding-controller';
import { matchesChecksum } from '@nembra/vault-encryptor';
import { clearOnboarding, setCompletedOnboarding } from '~/actions/onboarding';
import { setAllowLoginWithRememberMe, setOsAuthEnabled } from '~/actions/security';
import { toggleBasicFunctionality } from '~/actions/settings';
import { logIn, logOut, passwordSet, passwordUnset, setExistingUser, setIsErasing } from '~/actions/user';
import { AuthenticationType, ReauthenticateErrorType, UNLOCK_WALLET_ERROR_MESSAGES } from '~/constants/authentication';
import {
  AUTHENTICATION_FAILED_WALLET_CREATION,
  AUTHENTICATION_RESET_PASSWORD_FAILED,
  AUTHENTICATION_RESET_PASSWORD_FAILED_MESSAGE,
  AUTHENTICATION_STORE_PASSWORD_FAILED,
} from '~/constants/error';
import { accountTreeInitService } from '~/core/AccountTreeInitService';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import { clearAllVaultBackups } from '~/core/BackupVault';
import { Engine, withinResetLimit } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { biometrics } from '~/platform/biometrics';
import { clearNamedFastStorages } from '~/platform/fast-storage';
import { share } from '~/platform/share';
import { selectExistingUser } from '~/selectors/user';
import {
  flushPersistence,
  removeDamagedFiles,
  replaceStoredState,
  replaceStoredStates,
  replaceUnreadState,
} from '~/store/persistence';
import { replaceStoredSlices } from '~/store/persistSlices';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { isValidMnemonic, mnemonicPhraseToBytes, uint8ArrayToMnemonic } from '~/util/mnemonic';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { openTable } from '~/util/tables';
import { AuthenticationError } from './AuthenticationError';
import { revokePendingSeedlessRefreshTokens } from './revokePendingSeedlessRefreshTokens';
import { addNewPrivateKeyBackup } from './seedless/addNewPrivateKeyBackup';
import { importPrivateKey, type PrivateKeyImport } from './seedless/importPrivateKey';
import { runSeedlessOnboardingMigrations } from './seedless/migrations';
import {
  askIsPasswordOutdated,
  checkAndShowSeedlessPasswordOutdatedModal,
  checkIsSeedlessPasswordOutdated,
  type OutdatedPasswordCheck,
} from './seedless/outdatedPassword';
import { importSeedlessMnemonicToVault, syncSeedPhrases } from './seedless/secrets';
import {
  changeVaultPassword,
  changeVaultPasswordWithPasskey,
  isSocialLogin,
  isWrongPassword,
  lockVaults,
  openSocialVaults,
  reportCleanUp,
} from './seedless/vaults';
import {
  createAndBackupSeedPhrase,
  rebuildWallet,
  rehydrateSeedPhrase,
  syncPasswordAndUnlockWallet,
} from './seedless/wallet';
import type {
  AuthCapabilities,
  AuthData,
  LockOptions,
  LoginSettings,
  NewWalletAuthData,
  OutdatedCheck,
  PasswordChange,
  SeedlessAuthentication,
  UnlockOptions,
} from './types';
import { getUnlockWalletErrorType, messageOf, UnlockWalletErrorType } from './unlockErrors';

const OS_AUTH_TYPES: readonly AuthenticationType[] = [
  AuthenticationType.BIOMETRIC,
  AuthenticationType.PASSCODE,
  AuthenticationType.DEVICE_AUTHENTICATION,
];

/** Creates, unlocks, locks and erases the wallet, and stores its password on the phone as the user chose. */
export class AuthenticationService implements SeedlessAuthentication {
  authData: AuthData = { currentAuthType: AuthenticationType.UNKNOWN };

  /** Creates and unlocks a wallet with a new recovery phrase. After a social login the phrase is also backed up. */
  async newWalletAndKeychain(password: string, authData: NewWalletAuthData): Promise<void> {
    await this.#createWallet(password, authData, () =>
      authData.oauth2Login ? this.createAndBackupSeedPhrase(password) : this.createWalletVaultAndKeychain(password),
    );
  }

  /** Restores and unlocks the wallet behind the social login that has just been made. */
  async newWalletAndRehydrate(password: string, authData: NewWalletAuthData): Promise<void> {
    await this.#createWallet(password, authData, () => this.rehydrateSeedPhrase(password));
  }

  /** Restores and unlocks the wallet of a recovery phrase. An invalid phrase changes nothing. */
  async newWalletAndRestore(
    password: string,
    authData: NewWalletAuthData,
    phrase: string,
    clearEngine: boolean,
    /** The phrase came from another device. Further secrets from there are now imported into the vault. */
    fromQrSync = false,
  ): Promise<void> {
    if (fromQrSync) await Engine.context.QrSyncController.acceptImport();
    await this.#createWallet(password, authData, async () => {
      const entropySource = await this.newWalletVaultAndRestore(password, phrase, clearEngine);
      if (!fromQrSync) return;
      Engine.context.QrSyncController.enrichPrimaryProvisioningEntry(entropySource);
      await Engine.context.QrSyncController.importRemainingSecrets();
    });
    // If anything fails before this point, the imported secrets are erased.
    if (fromQrSync) await Engine.context.QrSyncController.confirmImport();
  }

  async createWalletVaultAndKeychain(password: string): Promise<void> {
    await forgetSocialLogin();
    await Engine.resetState();
    await Engine.context.MultichainAccountService.createMultichainAccountWallet({ type: 'create', password });
  }

  /** Returns the id of the phrase's keyring (its entropy source). */
  async newWalletVaultAndRestore(password: string, phrase: string, clearEngine: boolean): Promise<string> {
    if (!isValidMnemonic(phrase)) throw new Error('This is not a valid Secret Recovery Phrase');
    const mnemonic = mnemonicPhraseToBytes(phrase);
    await forgetSocialLogin();
    if (clearEngine) await Engine.resetState();
    const { entropySource } = await Engine.context.MultichainAccountService.createMultichainAccountWallet({
      type: 'restore',
      password,
      mnemonic,
    });
    return entropySource;
  }

  /** Deletes the tokens that outside providers issued to the previous wallet. */
  async clearSessionScopedProviderTokens(): Promise<void> {
    const tokens = openTable('reset', 'providerTokens');
    const results = await Promise.allSettled(
      tokens.names().map((name) => withinResetLimit(() => tokens.find(name)?.())),
    );
    const failure = results.find((result) => result.status === 'rejected');
    if (failure) throw failure.reason;
  }

  /**
   * Stores the password on the phone; the type says how the phone releases it. With the type PASSWORD nothing is
   * stored.
   */
  async storePassword(password: string, type: AuthenticationType, fallbackToPassword = false): Promise<void> {
    try {
      await SecureCredentialStore.setGenericPassword(password, type);
      await this.clearAuthStorageFlags();
      await this.updateOsAuthEnabled(OS_AUTH_TYPES.includes(type));
      ReduxService.store.dispatch(passwordSet());
    } catch (error) {
      if (fallbackToPassword) return this.storePassword(password, AuthenticationType.PASSWORD);
      throw new AuthenticationError(messageOf(error), AUTHENTICATION_STORE_PASSWORD_FAILED, this.authData);
    }
    this.authData = { ...this.authData, currentAuthType: type };
  }

  /** Deletes the stored password. */
  async resetPassword(): Promise<void> {
    try {
      await SecureCredentialStore.resetGenericPassword();
      await this.clearAuthStorageFlags();
      await this.updateOsAuthEnabled(false);
    } catch (error) {
      const message = `${AUTHENTICATION_RESET_PASSWORD_FAILED_MESSAGE} ${messageOf(error)}`;
      throw new AuthenticationError(message, AUTHENTICATION_RESET_PASSWORD_FAILED, this.authData);
    }
  }

  async clearAuthStorageFlags(): Promise<void> {
    await KeyValueStorage.removeItem(StorageKeyNames.BIOMETRY_CHOICE_DISABLED);
    await KeyValueStorage.removeItem(StorageKeyNames.PASSCODE_DISABLED);
    await KeyValueStorage.removeItem(StorageKeyNames.PREVIOUS_AUTH_TYPE_BEFORE_REMEMBER_ME);
    const { store } = ReduxService;
    if (store.getState().security.allowLoginWithRememberMe) store.dispatch(setAllowLoginWithRememberMe(false));
  }

  async updateOsAuthEnabled(enabled: boolean): Promise<void> {
    ReduxService.store.dispatch(setOsAuthEnabled(enabled));
  }

  /** Returns the type for a new stored password that fits the phone and the user's choices. */
  async checkAuthenticationMethod(): Promise<AuthData> {
    const availableBiometryType = await SecureCredentialStore.getSupportedBiometryType();
    const isBiometryOff = await isFlagSet(StorageKeyNames.BIOMETRY_CHOICE_DISABLED);
    const isPasscodeOff = await isFlagSet(StorageKeyNames.PASSCODE_DISABLED);
    const state = ReduxService.store.getState();
    const mayRemember = selectExistingUser(state) && state.security.allowLoginWithRememberMe;
    const currentAuthType = await (async () => {
      if (mayRemember && (await SecureCredentialStore.getStoredType())) return AuthenticationType.REMEMBER_ME;
      if (availableBiometryType && !isBiometryOff) return AuthenticationType.BIOMETRIC;
      if (availableBiometryType && !isPasscodeOff) return AuthenticationType.PASSCODE;
      return AuthenticationType.PASSWORD;
    })();
    return { currentAuthType, availableBiometryType };
  }

  /** Returns the type that the switches of a password screen select. */
  async componentAuthenticationType(biometryChoice: boolean, rememberMe: boolean): Promise<AuthData> {
    const availableBiometryType = await SecureCredentialStore.getSupportedBiometryType();
    const isPasscodeOff = await isFlagSet(StorageKeyNames.PASSCODE_DISABLED);
    const isBiometryOff = await isFlagSet(StorageKeyNames.BIOMETRY_CHOICE_DISABLED);
    const { allowLoginWithRememberMe } = ReduxService.store.getState().security;
    const currentAuthType = (() => {
      if (rememberMe && allowLoginWithRememberMe) return AuthenticationType.REMEMBER_ME;
      if (!biometryChoice || !availableBiometryType) return AuthenticationType.PASSWORD;
      return isBiometryOff && !isPasscodeOff ? AuthenticationType.PASSCODE : AuthenticationType.BIOMETRIC;
    })();
    return { currentAuthType, availableBiometryType };
  }

  /** Returns how the wallet is unlocked at present. */
  async getType(): Promise<AuthData> {
    const availableBiometryType = await SecureCredentialStore.getSupportedBiometryType();
    const storedType = (await SecureCredentialStore.getStoredType()) ?? AuthenticationType.PASSWORD;
    const isForgotten = storedType === AuthenticationType.REMEMBER_ME && !this.#mayRemember();
    return { currentAuthType: isForgotten ? AuthenticationType.PASSWORD : storedType, availableBiometryType };
  }

  async getAuthCapabilities({ osAuthEnabled, allowLoginWithRememberMe }: LoginSettings): Promise<AuthCapabilities> {
    const { isPasscodeSet } = await biometrics.getStatus();
    const availableBiometryType = await SecureCredentialStore.getSupportedBiometryType();
    const passcodeType = isPasscodeSet ? AuthenticationType.PASSCODE : undefined;
    const osAuthType = availableBiometryType ? AuthenticationType.BIOMETRIC : passcodeType;
    const osChoice = osAuthEnabled && osAuthType ? osAuthType : AuthenticationType.PASSWORD;
    const authType = allowLoginWithRememberMe ? AuthenticationType.REMEMBER_ME : osChoice;
    return { availableBiometryType, isPasscodeSet, osAuthType, authType };
  }

  /** Android needs no permission in advance: the phone asks when the password is stored. */
  async requestBiometricsAccessControlForIOS(): Promise<void> {}

  getPassword(): Promise<{ password: string } | undefined> {
    return SecureCredentialStore.getGenericPassword();
  }

  /** Changes how the stored password is released. If `password` is missing, the phone has to release the stored one. */
  async updateAuthPreference({
    authType,
    password,
    fallbackToPassword,
  }: {
    authType: AuthenticationType;
    password?: string;
    fallbackToPassword?: boolean;
  }): Promise<void> {
    try {
      const proven = await this.reauthenticate(password);
      await this.storePassword(proven.password, authType, fallbackToPassword);
    } catch (error) {
      if (getUnlockWalletErrorType(error) === UnlockWalletErrorType.INVALID_PASSWORD) {
        showAlert({
          title: strings('app_settings.invalid_password'),
          message: strings('app_settings.invalid_password_message'),
        });
        trackErrorAsAnalytics('SecuritySettings: Invalid password', messageOf(error), '');
      } else {
        AppLogger.error(error, 'SecuritySettings:biometrics');
      }
      throw error;
    }
  }

  /** Proves that the owner is present, by a typed password or by one that the phone releases only to them. */
  async reauthenticate(typedPassword?: string): Promise<{ password: string }> {
    const password = typedPassword || (await this.#readReleasedPassword());
    await Engine.context.KeyringController.verifyPassword(password);
    return { password };
  }

  /** Unlocks the wallet with the typed password, or with the stored one if the settings allow that. */
  async unlockWallet({
    password: typedPassword,
    outdatedCheck,
    onPasswordReleased,
  }: UnlockOptions = {}): Promise<void> {
    const { password, currentAuthType } =
      typedPassword === undefined
        ? await this.#readPasswordForUnlock()
        : { password: typedPassword, currentAuthType: AuthenticationType.PASSWORD };
    if (typedPassword === undefined) onPasswordReleased?.(password);
    try {
      if (isSocialLogin()) await this.#openSocialWallet(password, typedPassword === undefined, outdatedCheck);
      else await this.loginVaultCreation(password);
    } catch (error) {
      // The app was killed after a password change, before it stored the new one.
      if (typedPassword === undefined && isReplaced(error)) await this.resetPassword().catch(reportCleanUp);
      throw error;
    }
    await this.#logInOrLock();
    this.authData = { currentAuthType };
  }

  /** Unlocks both vaults, or neither. `isStored`: the phone has released this password. */
  async loginVaultCreation(password: string, isStored = false): Promise<void> {
    if (!isSocialLogin()) return Engine.context.KeyringController.submitPassword(password);
    const hasChangedPassword = await openSocialVaults(password, rebuildWallet);
    // The interrupted password change that this unlock finished had not stored the new password.
    if (hasChangedPassword && !isStored) await this.resetPassword().catch(reportCleanUp);
    revokePendingSeedlessRefreshTokens().catch((error) =>
      AppLogger.error(error, 'Failed to revoke pending seedless OAuth tokens'),
    );
  }

  /** Brings the accounts up to date, then tells the app that the wallet is open. */
  async dispatchLogin({ clearAccountTreeState = false }: { clearAccountTreeState?: boolean } = {}): Promise<void> {
    if (clearAccountTreeState) await accountTreeInitService.clearState();
    await accountTreeInitService.initializeAccountTree();
    await Engine.context.MultichainAccountService.init();
    if (!Engine.context.KeyringController.isUnlocked()) throw new Error('The wallet was locked again');
    ReduxService.store.dispatch(logIn());
    ReduxService.store.dispatch(setCompletedOnboarding(true));
  }

  /** Locks the vaults first. Every step runs even if one fails; then the first failure is thrown. */
  async lockApp({
    allowRememberMe,
    reset = true,
    locked = false,
    navigateToLogin = true,
  }: LockOptions = {}): Promise<void> {
    const { store } = ReduxService;
    if (allowRememberMe === false) store.dispatch(setAllowLoginWithRememberMe(false));
    const steps = [lockVaults];
    if (reset) steps.push(() => this.resetPassword());
    else if (allowRememberMe === false) steps.push(() => SecureCredentialStore.forgetRememberedPassword());
    const failures: unknown[] = [];
    for (const step of steps) await step().catch((error) => failures.push(error));
    // Refreshes the cached answer for the next unlock.
    void this.checkIsSeedlessPasswordOutdated({ skipCache: true, captureSentryError: false });
    this.authData = { currentAuthType: AuthenticationType.UNKNOWN };
    store.dispatch(logOut());
    if (navigateToLogin) {
      NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN, params: { locked } }] });
    }
    if (failures.length > 0) throw failures[0];
  }

  /**
   * Changes the password of the open wallet, and returns how the new one is stored: PASSWORD if the phone cannot store
   * it. A failure may leave a social login's wallet with the new password, never without one.
   */
  async changePassword({ oldPassword, newPassword, authType }: PasswordChange): Promise<AuthenticationType> {
    // The stored password stays until the keys have the new one: users who forgot theirs have no other.
    await changeVaultPassword({ oldPassword, newPassword });
    // The passkey holds the old key. If it were kept, the login screen would offer it and it would fail.
    Engine.context.PasskeyController.clearState();
    await replaceStoredState('PasskeyController').catch(reportCleanUp);
    return this.#storeChangedPassword(newPassword, authType);
  }

  /**
   * Changes the password after a proof by the wallet's passkey, which stays valid. Wallets behind a social login are
   * refused.
   */
  async changePasswordWithPasskey({
    authenticationResponse,
    newPassword,
    authType,
  }: Omit<PasswordChange, 'oldPassword'> & {
    authenticationResponse: AuthenticationResponse;
  }): Promise<AuthenticationType> {
    await changeVaultPasswordWithPasskey(authenticationResponse, newPassword);
    return this.#storeChangedPassword(newPassword, authType);
  }

  /** Opens the wallet with the answer of its passkey. */
  async unlockWithPasskey(authenticationResponse: AuthenticationResponse): Promise<void> {
    const { PasskeyController } = Engine.context;
    try {
      await PasskeyController.unlockWithPasskey(authenticationResponse);
    } catch (error) {
      if (isReplaced(error)) PasskeyController.clearState();
      throw error;
    }
    await this.#logInOrLock();
    this.authData = { currentAuthType: AuthenticationType.PASSWORD };
  }

  createAndBackupSeedPhrase(password: string): Promise<void> {
    return createAndBackupSeedPhrase(password);
  }

  rehydrateSeedPhrase(password: string): Promise<void> {
    return rehydrateSeedPhrase(password);
  }

  syncSeedPhrases(): Promise<void> {
    return syncSeedPhrases();
  }

  importSeedlessMnemonicToVault(phrase: string): Promise<string> {
    return importSeedlessMnemonicToVault(phrase);
  }

  addNewPrivateKeyBackup(privateKey: string, keyringId: string, createBackup = true): Promise<void> {
    return addNewPrivateKeyBackup(privateKey, keyringId, createBackup);
  }

  syncPasswordAndUnlockWallet(globalPassword: string): Promise<void> {
    return syncPasswordAndUnlockWallet(globalPassword, this);
  }

  askIsPasswordOutdated(options?: { captureSentryError: boolean }): Promise<OutdatedCheck> {
    return askIsPasswordOutdated(options);
  }

  checkIsSeedlessPasswordOutdated(options?: OutdatedPasswordCheck): Promise<boolean> {
    return checkIsSeedlessPasswordOutdated(options);
  }

  checkAndShowSeedlessPasswordOutdatedModal(isWanted: boolean): Promise<void> {
    return checkAndShowSeedlessPasswordOutdatedModal(isWanted, (options) => this.lockApp(options));
  }

  runSeedlessOnboardingMigrations(): Promise<void> {
    return runSeedlessOnboardingMigrations();
  }

  /**
   * Adds the account of a private key, with or without "0x". Returns false and adds nothing while the password is
   * outdated.
   */
  importAccountFromPrivateKey(
    privateKey: string,
    options: PrivateKeyImport = { shouldCreateSocialBackup: true, shouldSelectAccount: true },
  ): Promise<boolean> {
    return importPrivateKey(privateKey, options);
  }

  async revealSRP(password: string, keyringId?: string): Promise<string> {
    const mnemonic = await Engine.context.KeyringController.exportSeedPhrase({ password }, keyringId);
    return uint8ArrayToMnemonic(mnemonic);
  }

  async revealPrivateKey(password: string, address: string): Promise<string> {
    return Engine.context.KeyringController.exportAccount({ password }, address);
  }

  /** Deletes the stored password and the social login, which could open the wallet without typing. */
  async resetVault(): Promise<void> {
    if (isSocialLogin()) await Engine.context.SeedlessOnboardingController.clearState();
    await this.resetPassword();
  }

  /** Erases as much of the wallet as it can; never fails. Use `deleteWallet` where the result has to be certain. */
  async resetWalletState(): Promise<void> {
    const { KeyringController, SeedlessOnboardingController } = Engine.context;
    const own = {
      vaultBackups: () => clearAllVaultBackups,
      damagedFiles: () => removeDamagedFiles,
      vault: () => () => KeyringController.deleteVault(),
      socialLogin: () => () => SeedlessOnboardingController.clearState(),
      providerTokens: () => () => this.clearSessionScopedProviderTokens(),
      engine: () => Engine.resetState,
      accountTree: () => () => accountTreeInitService.clearState(),
      fastStorages: () => clearNamedFastStorages,
      sharedFile: () => share.removeCopy,
      lock: () => () => this.lockApp({ navigateToLogin: false }),
    };
    const steps = openTable('reset', 'steps', own);
    Engine.disableAutomaticVaultBackup = true;
    for (const name of steps.names()) {
      try {
        const erase = () => steps.find(name)?.();
        // The wallet's own steps have no time limit: one that was abandoned could still erase the next wallet.
        await (name in own ? erase() : withinResetLimit(erase));
      } catch (error) {
        AppLogger.error(error, `Part of the wallet could not be erased: ${name}`);
      }
    }
    Engine.disableAutomaticVaultBackup = false;
  }

  /** Erases the wallet: its keys, their backups and its password. Fails when one of them remains. */
  async deleteWallet(): Promise<void> {
    const { KeyringController, SeedlessOnboardingController } = Engine.context;
    // If the app is killed half-way, a phone without keys must not ask for a password. A start that finds keys sets
    // these flags again.
    this.#setHasWallet(false);
    ReduxService.store.dispatch(setIsErasing(true));
    try {
      await replaceStoredSlices();
      await this.resetWalletState();
      // `resetWalletState` hides its failures, so the following steps repeat what matters and throw.
      if (KeyringController.state.vault) throw new Error('The wallet could not be erased');
      await SeedlessOnboardingController.clearState();
      await replaceStoredStates();
      await clearAllVaultBackups();
      await removeDamagedFiles();
      await SecureCredentialStore.resetGenericPassword();
      ReduxService.store.dispatch(passwordUnset());
      ReduxService.store.dispatch(clearOnboarding());
      // The previous owner's choice could not be read, so it goes back to the default and the next owner is asked.
      if (ReduxService.store.getState().settings.areUnread) ReduxService.store.dispatch(toggleBasicFunctionality(true));
      ReduxService.store.dispatch(setIsErasing(false));
      await replaceStoredSlices();
    } catch (error) {
      this.#setHasWallet(Boolean(KeyringController.state.vault));
      throw error;
    }
  }

  #setHasWallet(hasWallet: boolean): void {
    ReduxService.store.dispatch(setExistingUser(hasWallet));
    ReduxService.store.dispatch(setCompletedOnboarding(hasWallet));
  }

  async #storeChangedPassword(password: string, type: AuthenticationType): Promise<AuthenticationType> {
    const { PASSWORD, REMEMBER_ME } = AuthenticationType;
    try {
      // "Remember me" has a setting of its own, which a new password does not turn off.
      const isRemembered = type === PASSWORD && (await this.getType()).currentAuthType === REMEMBER_ME;
      const wanted = isRemembered ? REMEMBER_ME : type;
      await this.storePassword(password, wanted, true);
      const { currentAuthType } = this.authData;
      if (currentAuthType === REMEMBER_ME) ReduxService.store.dispatch(setAllowLoginWithRememberMe(true));
      return currentAuthType === wanted ? type : currentAuthType;
    } catch (error) {
      // The vault already has the new password. If the old stored one is still there, the next unlock deletes it.
      AppLogger.error(error, 'The changed password could not be stored');
      return AuthenticationType.PASSWORD;
    }
  }

  async #logInOrLock(): Promise<void> {
    try {
      await this.dispatchLogin();
    } catch (error) {
      // The keys must not stay unlocked behind a login screen.
      await lockVaults().catch(reportCleanUp);
      throw error;
    }
  }

  async #createWallet(
    password: string,
    { currentAuthType }: NewWalletAuthData,
    createVault: () => Promise<unknown>,
  ): Promise<void> {
    try {
      await createVault();
      // The keys must be on disk before the user sees a phrase or a success.
      await flushPersistence('KeyringController');
      await this.clearSessionScopedProviderTokens();
      await this.storePassword(password, currentAuthType, true);
      ReduxService.store.dispatch(setExistingUser(true));
      await KeyValueStorage.removeItem(StorageKeyNames.SEED_PHRASE_HINTS);
      await this.dispatchLogin({ clearAccountTreeState: true });
    } catch (error) {
      await this.lockApp({ reset: false, navigateToLogin: false }).catch(reportCleanUp);
      const message = messageOf(error);
      throw new AuthenticationError(message, AUTHENTICATION_FAILED_WALLET_CREATION, this.authData, { cause: error });
    }
  }

  /** Unlocks with the newest password, or offline with the one that this phone knows. */
  async #openSocialWallet(password: string, isStored: boolean, givenCheck?: OutdatedCheck): Promise<void> {
    const check = givenCheck ?? (await this.askIsPasswordOutdated());
    let failure: unknown;
    if (check.isOutdated) {
      try {
        return await this.syncPasswordAndUnlockWallet(password);
      } catch (error) {
        if (!isUnreachableError(error)) throw error;
        failure = error;
      }
    }
    try {
      await this.loginVaultCreation(password, isStored);
    } catch (error) {
      // This may be the newest password, if only the login could tell and it has ended or can't be reached.
      throw (isWrongPassword(error) && (failure ?? check.endedLogin)) || error;
    }
  }

  async #readPasswordForUnlock(): Promise<{ password: string; currentAuthType: AuthenticationType }> {
    const currentAuthType = await SecureCredentialStore.getStoredType();
    const opensByItself = currentAuthType === AuthenticationType.REMEMBER_ME && this.#mayRemember();
    const stored = opensByItself || isOsAuthType(currentAuthType) ? await this.getPassword() : undefined;
    if (!stored || !currentAuthType) throw new Error(UNLOCK_WALLET_ERROR_MESSAGES.USER_NOT_AUTHENTICATED);
    return { password: stored.password, currentAuthType };
  }

  // A password that the phone releases without a check proves nothing about the user.
  async #readReleasedPassword(): Promise<string> {
    const stored = await (async () => {
      const type = await SecureCredentialStore.getStoredType();
      return isOsAuthType(type) ? this.getPassword() : undefined;
    })().catch((error) => {
      throw new Error(`${ReauthenticateErrorType.BIOMETRIC_ERROR}: ${messageOf(error)}`);
    });
    if (stored) return stored.password;
    const { PASSWORD_NOT_SET_WITH_BIOMETRICS } = ReauthenticateErrorType;
    throw new Error(`${PASSWORD_NOT_SET_WITH_BIOMETRICS}: No password stored with biometrics in keychain.`);
  }

  #mayRemember(): boolean {
    return ReduxService.store.getState().security.allowLoginWithRememberMe;
  }
}

/** Whether the phone authenticates its owner before it releases a password of this type. */
export function isOsAuthType(type: AuthenticationType | undefined): boolean {
  return type !== undefined && OS_AUTH_TYPES.includes(type);
}

/**
 * Whether the vault refused a password or key because it has another one by now, for example after it was restored from
 * its backup. A damaged vault refuses the right one too, but the next attempt may find its backup.
 */
function isReplaced(error: unknown): boolean {
  const { vault } = Engine.context.KeyringController.state;
  return isWrongPassword(error) && vault !== undefined && matchesChecksum(vault);
}

/** Clears an earlier social login, or a wallet created without one would look backed up. */
async function forgetSocialLogin(): Promise<void> {
  const { SeedlessOnboardingController } = Engine.context;
  const { userId, vault } = SeedlessOnboardingController.state;
  if (userId || vault) await SeedlessOnboardingController.clearState();
  // This must be on disk before the new vault: beside an old backup vault, the new password would not be enough.
  await storeSocialLogin();
}

/** Also replaces a state that could not be read at this start, since the next start may be able to read it. */
async function storeSocialLogin(): Promise<void> {
  await replaceUnreadState('SeedlessOnboardingController');
  await flushPersistence('SeedlessOnboardingController');
}

async function isFlagSet(key: string): Promise<boolean> {
  return (await KeyValueStorage.getItem(key)) === StorageKeyNames.TRUE;
}
