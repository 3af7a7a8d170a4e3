/*
 * Puts a wallet's secrets, encrypted, on a remote key network and gets them back with a social
 * login and a password. A login places tokens in the session store and the user's identity in the
 * controller state; the password then yields an encryption key for the remote items and a key pair
 * that authorises access to them, and a local vault holds both. Operations that need exclusive use
 * take the operation lock, and network work runs through a wrapper that renews expired tokens and
 * repeats it once. Unlocking fills the in-memory vault data that later reads, uploads and password
 * changes rely on, and locking drops it. After a password change elsewhere, the old vault is first
 * opened by way of the new password and then encrypted again with it.
 */
import { BaseController, Mutex, withTimeLimit } from '@nembra/controller-host';
import {
  isToprfError,
  type KeyDeriver,
  type KeyNetworkCrypto,
  type KeyNetworkEndpoints,
  type KeyNetworkSession,
  type PasswordKeys,
  ToprfSecureBackup,
  Web3AuthNetwork,
} from '@nembra/toprf-secure-backup';
import { type Encryptor, stringifyVault } from '@nembra/vault-encryptor';
import { secp256k1 } from '@noble/curves/secp256k1';
import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import {
  InvalidPrimarySecretDataTypeError,
  SeedlessOnboardingControllerErrorMessage as Message,
  PasswordSyncError,
  RecoveryError,
  SeedlessOnboardingError,
} from './errors';
import { log } from './logger';
import { SecretMetadata } from './SecretMetadata';
import { type SecretText, type Session, SessionVault } from './SessionVault';
import { decodeJWTToken, isExpired } from './tokens';
import {
  type AuthenticateParams,
  type BackedUpSecret,
  EncAccountDataType,
  SecretType,
  type SeedlessOnboardingControllerMessenger,
  type SeedlessOnboardingControllerMethods,
  type SeedlessOnboardingControllerState,
  SeedlessOnboardingMigrationVersion,
  type SocialBackupMetadata,
  type SocialLoginCallbacks,
} from './types';
import { deserializeVaultData, serializeVaultData, type VaultData } from './vaultData';

export const PASSWORD_OUTDATED_CACHE_TTL_MS = 5 * 60_000;

/**
 * A sealed key starts with this many IV bytes, and #openKey splits it at the same place. Changing
 * the number makes the keys already stored in the state unreadable.
 */
const IV_BYTES = 12;
/** Sessions are renewed this long before they expire. */
const SESSION_MARGIN_MS = 10_000;
/**
 * The limit covers a whole background operation, including a token refresh and the repeated
 * request, but not the wait for the operation lock.
 */
const BACKGROUND_LIMIT_MS = 5000;

export type SeedlessOnboardingControllerOptions = SocialLoginCallbacks & {
  messenger: SeedlessOnboardingControllerMessenger;
  state?: Partial<SeedlessOnboardingControllerState>;
  encryptor: Encryptor;
  crypto: KeyNetworkCrypto;
  toprfKeyDeriver: KeyDeriver;
  /** The main network if absent. */
  network?: Web3AuthNetwork;
  endpoints: KeyNetworkEndpoints;
  /** Stores the session's tokens. */
  sessionStorage: SecretText;
  passwordOutdatedCacheTTL?: number;
};

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
/**
 * These values are persisted and usable in the UI like the others, but stay out of logs and debug
 * snapshots because they identify the user or carry encrypted key material. A new state property
 * of that sort belongs in this group.
 */
const personal = { ...kept, includeInStateLogs: false, includeInDebugSnapshot: false };

const metadata = {
  vault: personal,
  socialBackupsMetadata: personal,
  isSeedlessOnboardingUserAuthenticated: kept,
  migrationVersion: kept,
  authConnection: kept,
  authConnectionId: kept,
  groupedAuthConnectionId: kept,
  userId: personal,
  socialLoginEmail: personal,
  encryptedSeedlessEncryptionKey: personal,
  encryptedKeyringEncryptionKey: personal,
  passwordOutdatedCache: kept,
  authPubKey: personal,
};

export function getInitialSeedlessOnboardingControllerStateWithDefaults(
  state: Partial<SeedlessOnboardingControllerState> = {},
): SeedlessOnboardingControllerState {
  const whole = { socialBackupsMetadata: [], migrationVersion: 0, ...state };
  // The flag is computed after the spread, so the identity fields overrule a saved value. A state
  // saved with the flag true but without a userId starts as false.
  return { ...whole, isSeedlessOnboardingUserAuthenticated: isUserKnown(whole) };
}

/**
 * Backs the wallet's secrets up behind a social login and the password, and follows a password change on another
 * device. The keyring controller keeps the keys that the wallet uses.
 */
export class SeedlessOnboardingController
  extends BaseController<
    'SeedlessOnboardingController',
    SeedlessOnboardingControllerState,
    SeedlessOnboardingControllerMessenger
  >
  implements SeedlessOnboardingControllerMethods
{
  /**
   * A factory is kept instead of an instance because clearState drops the client, and the getter
   * must then be able to build another one from the same options.
   */
  readonly #getToprfClient: () => ToprfSecureBackup;
  readonly #encryptor: Encryptor;
  readonly #crypto: KeyNetworkCrypto;
  readonly #callbacks: SocialLoginCallbacks;
  readonly #passwordOutdatedCacheTTL: number;
  readonly #session: SessionVault;
  // Neither lock is reentrant.
  readonly #operationLock = new Mutex();
  /**
   * Guards the decrypted data together with its encrypted copy. Code that holds the operation lock
   * may wait for this one, but not the reverse, and a task under this lock must not start a token
   * refresh, since #refresh may need the lock to store the vault.
   */
  readonly #vaultLock = new Mutex();
  #toprfClient: ToprfSecureBackup | undefined;
  /**
   * Shared by concurrent callers, so that one refresh token is not spent by several requests at
   * the same time.
   */
  #pendingRefresh: Promise<void> | undefined;
  /** Set while the controller is unlocked. */
  #vaultData: VaultData | undefined;
  /**
   * Set and cleared together with the vault data. #updateVault compares this object by identity to
   * notice a lock or an erase, so replace it as a whole and do not change its fields.
   */
  #vaultKey: { exportedKey: string; salt: string } | undefined;
  /**
   * Can be set while the controller is locked, after a login or a refresh, and may then be newer
   * than the token inside the vault.
   */
  #accessToken: string | undefined;

  constructor({
    messenger,
    state,
    encryptor,
    crypto,
    toprfKeyDeriver,
    network,
    endpoints,
    sessionStorage,
    passwordOutdatedCacheTTL = PASSWORD_OUTDATED_CACHE_TTL_MS,
    ...callbacks
  }: SeedlessOnboardingControllerOptions) {
    super({
      name: 'SeedlessOnboardingController',
      metadata,
      messenger,
      state: getInitialSeedlessOnboardingControllerStateWithDefaults(state),
    });
    this.#encryptor = encryptor;
    this.#crypto = crypto;
    this.#callbacks = callbacks;
    // Rejects NaN, infinite and negative lifetimes. Zero is accepted and turns the cache off,
    // because no age can be both at least 0 and below 0.
    assertIsPasswordOutdatedCacheValid(passwordOutdatedCacheTTL);
    this.#passwordOutdatedCacheTTL = passwordOutdatedCacheTTL;
    this.#session = new SessionVault(sessionStorage);
    this.#getToprfClient = () =>
      new ToprfSecureBackup({
        network: network ?? Web3AuthNetwork.Mainnet,
        endpoints,
        crypto,
        keyDeriver: toprfKeyDeriver,
        // Given as a callback instead of a token, so that the client receives the token that is
        // current at the time of its call, renewed first if it has expired.
        fetchMetadataAccessCreds: () => this.fetchMetadataAccessCreds(),
      });
    messenger.registerMethodActionHandlers(this, ['checkIsPasswordOutdated', 'getAccessToken', 'refreshAuthTokens']);
  }

  /** Created when first needed: most wallets never use the key network. */
  get toprfClient(): ToprfSecureBackup {
    this.#toprfClient ??= this.#getToprfClient();
    return this.#toprfClient;
  }

  // The session

  authenticate({ skipLock, ...params }: AuthenticateParams): Promise<{ isNewUser: boolean }> {
    return this.#inTurn(skipLock, async () => {
      try {
        const { nodeAuthTokens, isNewUser } = await this.toprfClient.authenticate(params);
        const { refreshToken, metadataAccessToken, accessToken } = params;
        // Read before the session is replaced: pairs that still wait for revocation must be
        // carried over, or their tokens could no longer be revoked from here. The earlier revoke
        // token is kept too when the login brings none.
        const held = await this.#session.load();
        await this.#session.set({
          nodeAuthTokens,
          refreshToken,
          metadataAccessToken,
          revokeToken: params.revokeToken ?? held?.revokeToken,
          pendingToBeRevokedTokens: held?.pendingToBeRevokedTokens ?? [],
        });
        this.#accessToken = accessToken;
        // The state follows the stored session, so a failed write to the session store does not
        // leave the user marked as authenticated. The access token is held in memory until an
        // unlock or a new vault stores it.
        this.update((state) => {
          state.authConnection = params.authConnection;
          state.authConnectionId = params.authConnectionId;
          state.groupedAuthConnectionId = params.groupedAuthConnectionId;
          state.userId = params.userId;
          state.socialLoginEmail = params.socialLoginEmail;
          state.isSeedlessOnboardingUserAuthenticated = true;
        });
        return { isNewUser };
      } catch (error) {
        log('Error authenticating user', error);
        throw new SeedlessOnboardingError(Message.AuthenticationError, { cause: error });
      }
    });
  }

  async fetchMetadataAccessCreds(): Promise<{ metadataAccessToken: string }> {
    const session = await this.#session.load();
    if (!session?.metadataAccessToken) throw new Error(Message.InvalidMetadataAccessToken);
    if (isExpired(session.metadataAccessToken)) await this.refreshAuthTokens();
    // Reads the session again because a refresh replaces it. The copy loaded above is the fallback
    // if no current session is held.
    return { metadataAccessToken: (this.#session.current ?? session).metadataAccessToken };
  }

  /**
   * Being synchronous, this looks at the session held in memory and does not load it from storage.
   * Without a known user the answer is true.
   */
  checkMetadataAccessTokenExpired(): boolean {
    return !isUserKnown(this.state) || isExpired(this.#session.current?.metadataAccessToken);
  }

  checkAccessTokenExpired(): boolean {
    return !isUserKnown(this.state) || isExpired(this.#accessToken);
  }

  getAccessToken(): Promise<string | undefined> {
    return this.#operationLock.run(async () => {
      await this.#requireUser();
      // The token is read inside the callback, after the wrapper has renewed expired sessions, so
      // the caller gets the renewed one. The result can be undefined, for example when the
      // controller is locked and no login or refresh has supplied a token.
      return this.#withTokenRefresh('getAccessToken', async () => this.#accessToken);
    });
  }

  /**
   * Takes no operation lock, because operations that already hold it call this and would otherwise
   * wait for themselves. Callers that arrive during a refresh get the same promise; it is cleared
   * on success and on failure, so a later call starts afresh.
   */
  refreshAuthTokens(): Promise<void> {
    this.#pendingRefresh ??= this.#refresh().finally(() => {
      this.#pendingRefresh = undefined;
    });
    return this.#pendingRefresh;
  }

  /**
   * Asks for a new refresh and revoke token and queues the old pair for
   * revokePendingRefreshTokens. The request can take a while, so the change is made against the
   * session as it is then: if its refresh token is no longer the one read here, the new pair is
   * not stored. A reply that lacks either token changes nothing.
   */
  async rotateRefreshToken(): Promise<void> {
    const { session, connection } = await this.#requireUser();
    if (!this.#vaultData) throw new SeedlessOnboardingError(Message.VaultLocked);
    const { refreshToken, revokeToken } = session;
    if (!revokeToken) throw new Error(Message.InvalidRevokeToken);
    const { newRefreshToken, newRevokeToken } = await this.#callbacks.renewRefreshToken({ connection, revokeToken });
    if (!newRefreshToken || !newRevokeToken) return;
    // Change both in one write. If the app ends at any time, one complete pair is valid and no other one is lost.
    await this.#session.change((now) =>
      now.refreshToken === refreshToken
        ? {
            refreshToken: newRefreshToken,
            revokeToken: newRevokeToken,
            pendingToBeRevokedTokens: [...now.pendingToBeRevokedTokens, { refreshToken, revokeToken }],
          }
        : {},
    );
  }

  revokePendingRefreshTokens(): Promise<void> {
    return this.#operationLock.run(async () => {
      const { session, connection } = await this.#requireUser();
      // Collects the successes. One failed request is logged and does not stop the others, and its
      // pair stays in the list for the next call.
      const revoked = new Set<string>();
      await Promise.all(
        session.pendingToBeRevokedTokens.map(async ({ revokeToken }) => {
          try {
            await this.#callbacks.revokeRefreshToken({ connection, revokeToken });
            revoked.add(revokeToken);
          } catch (error) {
            log('Error revoking refresh token', error);
          }
        }),
      );
      if (revoked.size === 0) return;
      // Filters the list as it is at the time of the write, not the one read above, so a pair
      // queued by a rotation during the requests survives. With pairs A and B read, A revoked, B
      // failed and C queued meanwhile, B and C remain.
      await this.#session.change(({ pendingToBeRevokedTokens }) => ({
        pendingToBeRevokedTokens: pendingToBeRevokedTokens.filter(({ revokeToken }) => !revoked.has(revokeToken)),
      }));
    });
  }

  // The vault

  submitPassword(password: string): Promise<void> {
    return this.#operationLock.run(async () => {
      // Must be read before the unlock, which overwrites the field with the token from the vault.
      // A login or refresh while locked may have left a newer one here.
      const held = this.#accessToken;
      const vaultData = await this.#unlockVault({ password });
      await this.#keepNewerAccessToken(held, vaultData);
    });
  }

  /**
   * Proves the password by decrypting the vault and discards the result; a wrong one shows as a
   * rejection from the encryptor. Nothing in memory or in the state changes.
   */
  verifyVaultPassword(password: string, { skipLock }: { skipLock?: boolean } = {}): Promise<void> {
    return this.#inTurn(skipLock, async () => {
      await this.#encryptor.decrypt(password, this.#getVault());
    });
  }

  setLocked(): Promise<void> {
    return this.#operationLock.run(async () => {
      const { toprfEncryptionKey, toprfPwEncryptionKey, toprfAuthKeyPair } = this.#vaultData ?? {};
      // The operation lock guarantees that nothing still uses these keys.
      for (const key of [toprfEncryptionKey, toprfPwEncryptionKey, toprfAuthKeyPair?.sk]) key?.fill(0);
      this.#forgetSecrets();
    });
  }

  /**
   * Opens the keyrings' key with the encryption key from the vault, so it needs an unlocked
   * controller. #createVault also uses it to carry that key over to new password keys.
   */
  async loadKeyringEncryptionKey(): Promise<string> {
    const sealed = this.state.encryptedKeyringEncryptionKey;
    if (!sealed) throw new Error(Message.MissingKeyringEncryptionKey);
    return this.#openKey(sealed, this.#requireUnlocked().toprfEncryptionKey);
  }

  async storeKeyringEncryptionKey(keyringEncryptionKey: string): Promise<void> {
    const sealed = await this.#sealKey(keyringEncryptionKey, this.#requireUnlocked().toprfEncryptionKey);
    this.update((state) => {
      state.encryptedKeyringEncryptionKey = sealed;
    });
  }

  /**
   * Does not wait for the operation lock. The secrets go first and synchronously, so that a vault
   * write already under way finds its key object gone and leaves the emptied state alone.
   */
  async clearState(): Promise<void> {
    this.#forgetSecrets();
    // The client remembers the sessions of the last login.
    this.#toprfClient = undefined;
    this.update(() => getInitialSeedlessOnboardingControllerStateWithDefaults());
    await this.#session.erase();
  }

  // The backup

  createToprfKeyAndBackupSeedPhrase(password: string, seedPhrase: Uint8Array, keyringId: string): Promise<void> {
    return this.#operationLock.run(async () => {
      await this.#requireUser();
      // The keys are made outside the retried part, so both attempts use the same ones. If the
      // token expires after the upload, the repeat finds the phrase recorded, skips the upload and
      // continues with keys that still match it.
      const { oprfKey, ...keys } = await this.toprfClient.createLocalKey({ password });
      const { encKey, authKeyPair } = keys;
      try {
        await this.#withTokenRefresh('createToprfKeyAndBackupSeedPhrase', async () => {
          const dataType = EncAccountDataType.PrimarySrp;
          // The phrase is uploaded before the key is registered with the network, so a registered
          // key does not stand for an empty backup. The local vault comes last, once both remote
          // steps have succeeded.
          await this.#storeSecret({ data: seedPhrase, dataType, encKey, authKeyPair, keyringId });
          await this.#persistOprfKey(oprfKey, authKeyPair.pk);
          await this.#createVault(password, keys, { migrationVersion: SeedlessOnboardingMigrationVersion.V1 });
        });
      } catch (error) {
        // The backup is encrypted with keys that are lost now, so the next attempt has to store it again.
        this.#forgetBackup(seedPhrase, SecretType.Mnemonic);
        throw error;
      }
    });
  }

  async addNewSecretData(
    data: Uint8Array,
    dataType: EncAccountDataType,
    { keyringId }: { keyringId?: string } = {},
  ): Promise<void> {
    if (dataType === EncAccountDataType.PrimarySrp) {
      throw new Error(Message.PrimarySrpCannotBeAddedViaAddNewSecretData);
    }
    await this.#operationLock.run(async () => {
      this.#requireUnlocked();
      await this.#withTokenRefresh('addNewSecretData', async () => {
        // Stops before anything is uploaded if the password was changed elsewhere, because an item
        // encrypted with the superseded key would not belong to the present backup.
        await this.#assertPasswordInSync();
        // The controller is already unlocked, so empty credentials are enough: the call waits for
        // a running vault write and returns the held data.
        const { toprfEncryptionKey: encKey, toprfAuthKeyPair: authKeyPair } = await this.#unlockVault({});
        await this.#storeSecret({ data, dataType, encKey, authKeyPair, keyringId });
      });
    });
  }

  fetchAllSecretData(password?: string): Promise<SecretMetadata[]> {
    // Without a password this is a refresh of known data and runs under the time limit. With one
    // it restores a wallet and writes a new vault, so it runs without that limit.
    const run = password === undefined ? this.#runInBackground : this.#runInTurn;
    return run(() =>
      this.#withTokenRefresh('fetchAllSecretData', async () => {
        await this.#requireUser();
        const keys = password === undefined ? await this.#getHeldKeys() : await this.#recoverKeys(password);
        // Taken before the request, so that a backup recorded while it runs is not mistaken for a
        // lost one.
        const noted = this.state.socialBackupsMetadata;
        const records = await this.#fetchSecrets(keys);
        // Without a password, the keys of the existing vault were used. With one, the wallet is being restored and
        // contains nothing of the backup yet, so the key of older keyrings is removed: an unlock then knows that new
        // keyrings must be created.
        const nothingYet = { socialBackupsMetadata: [], encryptedKeyringEncryptionKey: undefined };
        if (password !== undefined) await this.#createVault(password, keys, nothingYet);
        else this.#forgetLostBackups(noted, records);
        return records;
      }),
    );
  }

  changePassword(newPassword: string, oldPassword: string): Promise<void> {
    return this.#operationLock.run(async () => {
      this.#requireUnlocked();
      // The lock is already held here, so waiting for it again would never end. The call stands
      // outside the try block, which lets a wrong old password reach the caller as the encryptor's
      // own error and not as a failed change.
      await this.verifyVaultPassword(oldPassword, { skipLock: true });
      try {
        assertIsValidPassword(newPassword);
        await this.#withTokenRefresh('changePassword', async () => {
          // The change has to start from the newest key, so a password that is outdated on this
          // device ends the operation before the network is altered.
          const { latestKeyIndex } = await this.#assertPasswordInSync();
          const keys = await this.#changeKeys({ oldPassword, newPassword, latestKeyIndex });
          await this.#createVault(newPassword, keys);
        });
      } catch (error) {
        log('Error changing password', error);
        throw new SeedlessOnboardingError(Message.FailedToChangePassword, { cause: error });
      }
    });
  }

  /**
   * This waits for the network without the operation lock, so that an unlock need not wait too. If the password is
   * changed here meanwhile, the result is not stored.
   */
  async checkIsPasswordOutdated({
    skipCache = false,
    globalAuthPubKey,
  }: {
    skipCache?: boolean;
    skipLock?: boolean;
    globalAuthPubKey?: string;
  } = {}): Promise<boolean> {
    const cache = this.state.passwordOutdatedCache;
    const age = Date.now() - (cache?.timestamp ?? 0);
    // A negative age means that the clock was set back, and such an entry is not used. With the
    // default lifetime of 300000 ms, an entry 240000 ms old is returned and one 360000 ms old is
    // fetched again.
    const isFresh = cache && age >= 0 && age < this.#passwordOutdatedCacheTTL;
    if (!skipCache && isFresh) return cache.isExpiredPwd;
    return this.#withTokenRefresh('checkIsPasswordOutdated', async () => {
      await this.#requireUser();
      // Remembered before the request, so the comparison below can tell whether this device
      // changed its own key meanwhile.
      const { authPubKey } = this.state;
      const newest = globalAuthPubKey ?? (await this.#fetchAuthPubKey()).authPubKey;
      if (this.state.authPubKey !== authPubKey) return false;
      const isExpiredPwd = !isSamePoint(authPubKey, newest);
      this.update((state) => {
        state.passwordOutdatedCache = { isExpiredPwd, timestamp: Date.now() };
      });
      return isExpiredPwd;
    });
  }

  /**
   * Unlocks a vault that still has the old password. The new password gives the newest password
   * key, the key chain leads back to the one that belongs to the local authPubKey, and that one
   * opens the stored vault key. The vault itself stays encrypted as before until
   * syncLatestGlobalPassword writes a new one.
   */
  submitGlobalPassword({
    globalPassword,
    maxKeyChainLength = 5,
  }: {
    globalPassword: string;
    maxKeyChainLength?: number;
  }): Promise<void> {
    return this.#operationLock.run(() =>
      this.#withTokenRefresh('submitGlobalPassword', async () => {
        const targetAuthPubKey = this.state.authPubKey ?? '';
        const { pwEncKey, authKeyPair } = await this.#recoverKeys(globalPassword);
        try {
          const old = await this.toprfClient.recoverPwEncKey({
            targetAuthPubKey,
            curPwEncKey: pwEncKey,
            curAuthKeyPair: authKeyPair,
            maxPwChainLength: maxKeyChainLength,
          });
          const encryptionKey = await this.#openKey(this.state.encryptedSeedlessEncryptionKey ?? '', old.pwEncKey);
          // Saved because the unlock replaces the field with the vault's token. The newer of the
          // two is kept in memory alone; the next #createVault takes it from there.
          const held = this.#accessToken;
          const { accessToken } = await this.#unlockVault({ encryptionKey });
          this.#accessToken = newerToken(held, accessToken);
        } catch (error) {
          // Must pass unchanged, since #withTokenRefresh recognises this error and repeats the
          // operation with new tokens. Wrapped, it would end the unlock instead.
          if (isToprfError(error, 'token-expired')) throw error;
          if (isToprfError(error, 'chain-too-long')) throw new Error(Message.MaxKeyChainLengthExceeded);
          throw PasswordSyncError.getInstance(error);
        }
      }),
    );
  }

  /**
   * Needs an unlocked controller, so after a password change elsewhere call submitGlobalPassword
   * first. #createVault has to open the keyrings' key with the old encryption key before it can
   * seal it with the recovered one.
   */
  syncLatestGlobalPassword({ globalPassword }: { globalPassword: string }): Promise<void> {
    return this.#operationLock.run(async () => {
      this.#requireUnlocked();
      await this.#withTokenRefresh('syncLatestGlobalPassword', async () => {
        await this.#createVault(globalPassword, await this.#recoverKeys(globalPassword));
      });
    });
  }

  /**
   * Resolves to true when the version was raised and to false when nothing was left to do. A
   * backup that is empty or has no primary phrase makes #fetchSecrets throw, so the version stays
   * as it was and the next call tries again.
   */
  runMigrations(): Promise<boolean> {
    return this.#runInBackground(async () => {
      this.#requireUnlocked();
      return this.#withTokenRefresh('runMigrations', async () => {
        await this.#assertPasswordInSync();
        if (this.state.migrationVersion >= SeedlessOnboardingMigrationVersion.V1) return false;
        // This version adds the kind of each item, which can also be read from older items. So it is enough that the
        // backup is complete.
        await this.#fetchSecrets(await this.#getHeldKeys());
        this.update((state) => {
          state.migrationVersion = SeedlessOnboardingMigrationVersion.V1;
        });
        return true;
      });
    });
  }

  /**
   * Finds a record by hash and type together, so equal bytes stored as two types count as two
   * backups. The state holds the hash and not the secret.
   */
  getSecretDataBackupState(data: Uint8Array, type: SecretType): SocialBackupMetadata | undefined {
    const hash = keccak256AndHexify(data);
    return this.state.socialBackupsMetadata.find((record) => record.hash === hash && record.type === type);
  }

  updateBackupMetadataState(secrets: BackedUpSecret | BackedUpSecret[]): void {
    const added = [secrets].flat().map(({ keyringId, data, type }) => ({
      ...(keyringId !== undefined && { keyringId }),
      hash: keccak256AndHexify(data),
      type,
    }));
    // The lookup runs against the draft, which already includes records added earlier in this
    // loop, so the same secret given twice in one call yields one record. A known record keeps its
    // id when the new entry has none.
    this.update((state) => {
      for (const record of added) {
        const known = state.socialBackupsMetadata.find(
          ({ hash, type }) => hash === record.hash && type === record.type,
        );
        if (!known) state.socialBackupsMetadata.push(record);
        // A phrase that was removed and imported again has a new id.
        else if (record.keyringId !== undefined) known.keyringId = record.keyringId;
      }
    });
  }

  override destroy(): void {
    this.#forgetSecrets();
    super.destroy();
  }

  /**
   * An arrow property, because fetchAllSecretData picks one of the two runners and calls it
   * without a receiver; a method would lose its this there.
   */
  readonly #runInTurn = <Result>(operation: () => Promise<Result>): Promise<Result> =>
    this.#operationLock.run(operation);

  /** For background reads: a time limit releases the lock, so that a slow network does not block a lock or unlock. */
  readonly #runInBackground = <Result>(operation: () => Promise<Result>): Promise<Result> =>
    this.#operationLock.run(() =>
      withTimeLimit(operation(), BACKGROUND_LIMIT_MS, () => {
        throw new SeedlessOnboardingError(Message.FailedToFetchSecretMetadata);
      }),
    );

  /**
   * With skipLock the caller must already hold the operation lock, since nothing here checks that.
   */
  #inTurn<Result>(skipLock: boolean | undefined, operation: () => Promise<Result>): Promise<Result> {
    return skipLock ? operation() : this.#operationLock.run(operation);
  }

  /**
   * Needs both halves of a login: the tokens from the session store and the identity from the
   * state. The grouped connection id is optional and therefore not tested.
   */
  async #requireUser(): Promise<{ session: Session; connection: string; user: KeyNetworkSession }> {
    const session = await this.#session.load();
    const { authConnection, authConnectionId, groupedAuthConnectionId, userId } = this.state;
    if (!session || !authConnection || !authConnectionId || !userId) {
      throw new SeedlessOnboardingError(Message.NotAuthenticated);
    }
    const { nodeAuthTokens } = session;
    const user = { authConnectionId, groupedAuthConnectionId, userId, nodeAuthTokens };
    return { session, connection: authConnection, user };
  }

  #requireUnlocked(): VaultData {
    if (!this.#vaultData) throw new SeedlessOnboardingError(Message.VaultLocked);
    return this.#vaultData;
  }

  #forgetSecrets(): void {
    this.#vaultData = undefined;
    this.#vaultKey = undefined;
    this.#accessToken = undefined;
  }

  /** Runs a request to the key network, and repeats it once with new tokens if they have expired. */
  async #withTokenRefresh<Result>(operationName: string, operation: () => Promise<Result>): Promise<Result> {
    try {
      // Without a session the list is empty and no refresh is tried; the operation then fails by
      // its own check of the user.
      const tokens = (await this.#session.load())?.nodeAuthTokens ?? [];
      // One token close to its end is enough for a refresh. With expiresAt at 100000, a call at
      // 89999 goes ahead, while a call at 90000 refreshes first.
      if (tokens.some(({ expiresAt }) => expiresAt - SESSION_MARGIN_MS <= Date.now())) {
        log(`JWT token expired during ${operationName}, attempting to refresh tokens`, 'node auth token exp check');
        await this.refreshAuthTokens();
      }
      // The await is needed: without it a rejection would pass by the catch block and the repeat
      // would not happen.
      return await operation();
    } catch (error) {
      if (!isToprfError(error, 'token-expired')) throw error;
    }
    log(`Token expired during ${operationName}, attempting to refresh tokens`);
    try {
      await this.refreshAuthTokens();
      // The operation starts again from its beginning, so whatever is passed in must tolerate
      // having been partly carried out. #storeSecret does so by skipping an upload that is already
      // recorded.
      return await operation();
    } catch (error) {
      log(`Error refreshing tokens during ${operationName}`, error);
      throw error;
    }
  }

  async #refresh(): Promise<void> {
    const { session, connection, user } = await this.#requireUser();
    // Kept for the comparison after the network calls, which decides whether the results still
    // belong to the current session.
    const { refreshToken } = session;
    const renewed = await this.#callbacks.refreshJWTToken({ connection, refreshToken }).catch((error) => {
      // Object() turns a rejection value of undefined or null into an empty object, which can be
      // destructured without a second error.
      const { name, statusCode: httpStatusCode } = Object(error);
      log('Error refreshing JWT tokens', error, { httpStatusCode });
      // Tells a refused token from a temporary failure. A RefreshTokenHttpError with status 401
      // reports an invalid refresh token, while the same error with 500, or another error, reports
      // a failed refresh.
      const isRefused = name === 'RefreshTokenHttpError' && httpStatusCode === 401;
      const message = isRefused ? Message.InvalidRefreshToken : Message.FailedToRefreshJWTTokens;
      throw new SeedlessOnboardingError(message, { cause: error });
    });
    const { idTokens, accessToken, metadataAccessToken } = renewed;
    try {
      const { nodeAuthTokens } = await this.toprfClient.authenticate({ ...user, idTokens });
      // The wallet may have been erased meanwhile, or the user has signed in again.
      if (this.#session.current?.refreshToken !== refreshToken) return;
      await this.#session.change(() => ({ nodeAuthTokens, metadataAccessToken }));
      this.#accessToken = accessToken;
      // While locked there is no key to encrypt the vault with. The new token stays in memory, and
      // submitPassword writes it into the vault later. Rotation is skipped as well, since it
      // requires an unlocked controller.
      if (!this.#vaultData) return;
      await this.#updateVault({ accessToken });
    } catch (error) {
      log('Error refreshing node auth tokens', error);
      throw new SeedlessOnboardingError(Message.AuthenticationError, { cause: error });
    }
    await this.rotateRefreshToken().catch((error) => {
      const outcome = 'The user may be logged out when the old token is revoked.';
      log(`Failed to rotate refresh token after successful JWT refresh. ${outcome}`, error);
    });
  }

  #getVault(): string {
    if (!this.state.vault) throw new Error(Message.VaultError);
    return this.state.vault;
  }

  /**
   * Uses a key if one is given or held, and the password otherwise. It returns the data and the
   * key without storing either, so #getTokenForVault can look into the vault without unlocking the
   * controller.
   */
  async #decryptVault({ password, encryptionKey = this.#vaultKey?.exportedKey }: VaultCredentials) {
    const vault = this.#getVault();
    if (encryptionKey === undefined) {
      assertIsValidPassword(password);
      const { vault: data, exportedKeyString, salt } = await this.#encryptor.decryptWithDetail(password, vault);
      return { vaultData: deserializeVaultData(data), vaultKey: { exportedKey: exportedKeyString, salt } };
    }
    const record = JSON.parse(vault);
    // A held key fits one salt. If the stored vault has another, it was encrypted anew and the key
    // is reported as expired before decryption is tried. With no key held, the record's own salt
    // is taken and the check passes.
    const salt = this.#vaultKey?.salt ?? record.salt;
    if (salt !== record.salt) throw new Error(Message.ExpiredCredentials);
    const data = await this.#encryptor.decryptWithKey(await this.#encryptor.importKey(encryptionKey), record);
    return { vaultData: deserializeVaultData(data), vaultKey: { exportedKey: encryptionKey, salt } };
  }

  #unlockVault(credentials: VaultCredentials): Promise<VaultData> {
    return this.#vaultLock.run(async () => {
      // Checked inside the lock, so callers that arrive together decrypt once and the later ones
      // get the result of the first. This is also what lets callers that have made sure of an
      // unlocked controller pass empty credentials.
      if (this.#vaultData) return this.#vaultData;
      const { vaultData, vaultKey } = await this.#decryptVault(credentials);
      this.#vaultData = vaultData;
      this.#vaultKey = vaultKey;
      this.#accessToken = vaultData.accessToken;
      return vaultData;
    });
  }

  /**
   * Writes the vault again only if the token in memory wins over the stored one. It must run after
   * #unlockVault has released the vault lock, because #updateVault takes that lock itself.
   */
  async #keepNewerAccessToken(held: string | undefined, vaultData: VaultData): Promise<void> {
    const accessToken = newerToken(held, vaultData.accessToken);
    this.#accessToken = accessToken;
    if (accessToken !== vaultData.accessToken) await this.#updateVault({ accessToken });
  }

  /** Stores the vault again with its present key. */
  #updateVault(changes: Pick<VaultData, 'accessToken'>): Promise<void> {
    return this.#vaultLock.run(async () => {
      // Captured before the waits below, so it can be compared with the field afterwards.
      // #createVault cannot replace it in between, as it needs the same lock.
      const vaultKey = this.#vaultKey;
      if (!this.#vaultData || !vaultKey) throw new Error(Message.MissingCredentials);
      // Read the data only after waiting for the lock: a password change may have replaced the keys.
      const vaultData = { ...this.#vaultData, ...changes };
      const key = await this.#encryptor.importKey(vaultKey.exportedKey);
      const record = await this.#encryptor.encryptWithKey(key, serializeVaultData(vaultData));
      // The controller was locked or erased meanwhile.
      if (this.#vaultKey !== vaultKey) return;
      this.#vaultData = vaultData;
      this.update((state) => {
        // The salt of the key is put back into the record. #decryptVault compares it with the held
        // one, and a later unlock by password needs it to derive the same key.
        state.vault = stringifyVault({ ...record, salt: vaultKey.salt });
      });
    });
  }

  /**
   * Encrypts the vault with a password. Everything that depends on the password changes in one update: whenever the app
   * ends, the keyrings' key can be decrypted with what this vault contains.
   */
  async #createVault(
    password: string,
    { encKey, pwEncKey, authKeyPair }: PasswordKeys,
    changes: Partial<SeedlessOnboardingControllerState> = {},
  ): Promise<void> {
    assertIsValidPassword(password);
    await this.#requireUser();
    // Obtained before the vault lock is taken, because it may refresh the tokens and that refresh
    // may store the vault under the same lock.
    const accessToken = await this.#getTokenForVault(password);
    const vaultData: VaultData = {
      toprfEncryptionKey: encKey,
      toprfPwEncryptionKey: pwEncKey,
      toprfAuthKeyPair: authKeyPair,
      accessToken,
    };
    await this.#vaultLock.run(async () => {
      // Chooses whether the keyrings' key moves to the new vault. It has to be unlocked to be
      // opened, and an explicit undefined in the changes wins over the state in this spread, which
      // is how a restore discards it.
      const keptKey = this.#vaultData && { ...this.state, ...changes }.encryptedKeyringEncryptionKey;
      // Must run before the vault data is replaced below: the stored copy is sealed with the old
      // encryption key, which is still the held one here.
      const keyringKey = keptKey && (await this.loadKeyringEncryptionKey());
      const { vault, exportedKeyString } = await this.#encryptor.encryptWithDetail(
        password,
        serializeVaultData(vaultData),
      );
      // The link that submitGlobalPassword uses: whoever can recover this password key can open
      // the vault's own key, without the password that encrypted the vault.
      const encryptedSeedlessEncryptionKey = await this.#sealKey(exportedKeyString, pwEncKey);
      const encryptedKeyringEncryptionKey = keyringKey && (await this.#sealKey(keyringKey, encKey));
      // From here to the end nothing is awaited, so no other code can see the new keys next to the
      // old state.
      this.#vaultKey = { exportedKey: exportedKeyString, salt: JSON.parse(vault).salt };
      this.#vaultData = vaultData;
      this.#accessToken = accessToken;
      this.update((state) => {
        Object.assign(state, changes, { vault, encryptedSeedlessEncryptionKey, authPubKey: authKeyPair.pk });
        state.encryptedKeyringEncryptionKey = encryptedKeyringEncryptionKey;
        state.passwordOutdatedCache = { isExpiredPwd: false, timestamp: Date.now() };
      });
    });
  }

  /**
   * Tries the sources from cheapest to dearest: the token in memory, the one in the existing
   * vault, and a refresh over the network.
   */
  async #getTokenForVault(password: string): Promise<string> {
    if (this.#accessToken) return this.#accessToken;
    // A failed decryption is expected here and counts as no stored token, since the password given
    // may be newer than the vault.
    const stored = this.state.vault && (await this.#decryptVault({ password }).catch(() => undefined));
    if (stored) return stored.vaultData.accessToken;
    // The existing vault may have a password that is no longer known.
    await this.refreshAuthTokens();
    if (!this.#accessToken) throw new Error(Message.InvalidAccessToken);
    return this.#accessToken;
  }

  async #sealKey(keyText: string, key: Uint8Array): Promise<string> {
    // A fresh IV for each call, because AES-GCM loses its protection when an IV repeats under one
    // key, and the keyrings' key can be sealed several times with the same one.
    const iv = this.#crypto.randomBytes(IV_BYTES);
    const sealed = await this.#crypto.encryptAesGcm({ key, iv, data: new TextEncoder().encode(keyText) });
    // The IV is placed in front so that #openKey needs nothing but the text and the key. If the
    // cipher returns 48 bytes, 60 bytes are encoded, which gives 80 base64 characters.
    return base64.encode(Uint8Array.of(...iv, ...sealed));
  }

  async #openKey(sealed: string, key: Uint8Array): Promise<string> {
    const bytes = base64.decode(sealed);
    const [iv, data] = [bytes.subarray(0, IV_BYTES), bytes.subarray(IV_BYTES)];
    return new TextDecoder().decode(await this.#crypto.decryptAesGcm({ key, iv, data }));
  }

  /**
   * The first check gives a locked controller its own error; the call after it waits for a vault
   * write in progress before the keys are read.
   */
  async #getHeldKeys(): Promise<PasswordKeys> {
    this.#requireUnlocked();
    const { toprfEncryptionKey, toprfPwEncryptionKey, toprfAuthKeyPair } = await this.#unlockVault({});
    return { encKey: toprfEncryptionKey, pwEncKey: toprfPwEncryptionKey, authKeyPair: toprfAuthKeyPair };
  }

  async #recoverKeys(password: string): Promise<PasswordKeys & { keyShareIndex: number }> {
    const { user } = await this.#requireUser();
    return this.toprfClient.recoverEncKey({ ...user, password }).catch((error) => {
      // An expired token passes unwrapped so that #withTokenRefresh can act on it. Other failures
      // become a RecoveryError for the caller.
      throw isToprfError(error, 'token-expired') ? error : RecoveryError.getInstance(error);
    });
  }

  async #fetchAuthPubKey(): Promise<{ authPubKey: string; keyIndex: number }> {
    const { user } = await this.#requireUser();
    return this.toprfClient.fetchAuthPubKey(user).catch((error) => {
      if (isToprfError(error, 'token-expired')) throw error;
      log('Error fetching auth pub key', error);
      throw new SeedlessOnboardingError(Message.FailedToFetchAuthPubKey, { cause: error });
    });
  }

  async #assertPasswordInSync(): Promise<{ latestKeyIndex: number }> {
    const { authPubKey, keyIndex } = await this.#fetchAuthPubKey();
    // The key just fetched is handed over, which saves a second request. The cache is bypassed
    // because a change made within its lifetime would go unnoticed, but the result still renews
    // it.
    const isOutdated = await this.checkIsPasswordOutdated({ skipCache: true, globalAuthPubKey: authPubKey });
    if (isOutdated) throw new Error(Message.OutdatedPassword);
    return { latestKeyIndex: keyIndex };
  }

  async #persistOprfKey(oprfKey: string, authPubKey: string): Promise<void> {
    const { user } = await this.#requireUser();
    await this.toprfClient.persistLocalKey({ ...user, oprfKey, authPubKey }).catch((error) => {
      if (isToprfError(error, 'token-expired')) throw error;
      log('Error persisting local encryption key', error);
      throw new SeedlessOnboardingError(Message.FailedToPersistOprfKey, { cause: error });
    });
  }

  async #changeKeys({
    oldPassword,
    newPassword,
    latestKeyIndex,
  }: {
    oldPassword: string;
    newPassword: string;
    latestKeyIndex: number;
  }): Promise<PasswordKeys> {
    const { user } = await this.#requireUser();
    const { encKey, pwEncKey, authKeyPair } = latestKeyIndex
      ? await this.#getHeldKeys()
      : await this.#recoverKeys(oldPassword);
    return this.toprfClient.changeEncKey({
      ...user,
      oldEncKey: encKey,
      oldPwEncKey: pwEncKey,
      oldAuthKeyPair: authKeyPair,
      newKeyShareIndex: latestKeyIndex,
      newPassword,
      // Orders the items by time before they are stored under the new key and passes on just their
      // data, type and version. Timestamps are read once per item, not at each comparison. Items
      // with times 30, 10 and an unreadable one come out as unreadable, 10, 30. An item without a
      // type is written as v1.
      transformDataItems: (items) =>
        items
          .map((item) => ({ item, timestamp: timestampOf(item.data) }))
          .sort((a, b) => a.timestamp - b.timestamp)
          .map(({ item: { data, dataType, version } }) => ({ data, dataType, version: dataType ? version : 'v1' })),
    });
  }

  /**
   * Uploads one secret and then records it, so a record means that the upload succeeded. The
   * record is also what makes a repeated call harmless.
   */
  async #storeSecret({
    data,
    dataType,
    encKey,
    authKeyPair,
    keyringId,
  }: Pick<PasswordKeys, 'encKey' | 'authKeyPair'> & {
    data: Uint8Array;
    dataType: EncAccountDataType;
    keyringId: string | undefined;
  }): Promise<void> {
    const secret = new SecretMetadata(data, { dataType });
    const { type } = secret;
    // Already backed up, so nothing is sent; only the keyring id is brought up to date. This comes
    // before the id check, so a known phrase passes without an id.
    if (this.getSecretDataBackupState(data, type)) return this.updateBackupMetadataState({ keyringId, data, type });
    // Thrown before the upload, so that no phrase is stored remotely without a keyring to link it
    // to.
    if (type === SecretType.Mnemonic && keyringId === undefined) throw new Error(Message.MissingKeyringId);
    await this.toprfClient
      .addSecretDataItem({ encKey, secretData: secret.toBytes(), authKeyPair, dataType })
      .catch((error) => {
        if (isToprfError(error, 'token-expired')) throw error;
        log('Error encrypting and storing secret data backup', error);
        throw new Error(Message.FailedToEncryptAndStoreSecretData, { cause: error });
      });
    this.updateBackupMetadataState({ keyringId, data, type });
  }

  /**
   * Removes the record that would make #storeSecret skip the upload. The item on the network is
   * not touched.
   */
  #forgetBackup(data: Uint8Array, type: SecretType): void {
    const hash = keccak256AndHexify(data);
    this.update((state) => {
      state.socialBackupsMetadata = state.socialBackupsMetadata.filter(
        (record) => record.hash !== hash || record.type !== type,
      );
    });
  }

  /**
   * A password change on another device drops backups that were added meanwhile. Only this device can add them again.
   */
  #forgetLostBackups(noted: SocialBackupMetadata[], fetched: SecretMetadata[]): void {
    const present = fetched.map(({ data, type }) => this.getSecretDataBackupState(data, type));
    // Compares objects by identity, which relies on state updates leaving untouched records as the
    // same objects. If A and B were noted and A alone was fetched, B is lost.
    const lost = noted.filter((record) => !present.includes(record));
    if (lost.length === 0) return;
    // Starts from the present state and not from the noted list, so a record added during the
    // request is kept. One whose id changed meanwhile is a new object and also stays.
    const rest = this.state.socialBackupsMetadata.filter((record) => !lost.includes(record));
    this.update((state) => {
      state.socialBackupsMetadata = rest;
    });
  }

  /**
   * Returns the backup with the primary phrase first and the rest in ascending order. An empty
   * backup is an error, so callers can rely on at least one record.
   */
  async #fetchSecrets({ encKey, authKeyPair }: PasswordKeys): Promise<SecretMetadata[]> {
    const items = await this.toprfClient.fetchAllSecretDataItems({ decKey: encKey, authKeyPair }).catch((error) => {
      log('Error fetching secret data', error);
      if (isToprfError(error, 'token-expired')) throw error;
      throw new SeedlessOnboardingError(Message.FailedToFetchSecretMetadata, { cause: error });
    });
    if (items.length === 0) throw new Error(Message.NoSecretDataFound);
    const records = items
      .map(({ data, itemId, dataType, createdAt, version }) =>
        SecretMetadata.fromRawMetadata(data, {
          itemId,
          dataType: dataType as EncAccountDataType | undefined,
          createdAt,
          storageVersion: version,
        }),
      )
      .sort((a, b) => SecretMetadata.compare(a, b, 'asc'));
    // Older items have no data type, so a phrase without one qualifies as well. The first match in
    // sorted order wins.
    const primary = records.find(
      (record) =>
        SecretMetadata.matchesType(record, SecretType.Mnemonic) &&
        (!record.dataType || record.dataType === EncAccountDataType.PrimarySrp),
    );
    if (!primary) throw InvalidPrimarySecretDataTypeError.fromSecretMetadata(records);
    // Moves the primary record to the front and leaves the others in order. From a private key, an
    // untyped phrase and an imported phrase, the result is the untyped phrase, the private key,
    // the imported phrase.
    return [primary, ...records.filter((record) => record !== primary)];
  }
}

type VaultCredentials = { password?: string; encryptionKey?: string };

function isUserKnown({
  authConnection,
  authConnectionId,
  userId,
}: Partial<SeedlessOnboardingControllerState>): boolean {
  return Boolean(authConnection && authConnectionId && userId);
}

function assertIsPasswordOutdatedCacheValid(ttlMs: number): void {
  if (!Number.isFinite(ttlMs) || ttlMs < 0) throw new RangeError('The outdated-password cache needs a lifetime');
}

function assertIsValidPassword(password: string | undefined): asserts password is string {
  if (!password) throw new Error(Message.InvalidEmptyPassword);
}

/**
 * Chooses by issue time, and a tie goes to the held token. With iat 200 held and 100 stored, the
 * held one is returned. If either cannot be decoded, the stored one is used.
 */
function newerToken(held: string | undefined, stored: string): string {
  if (!held || held === stored) return stored;
  try {
    return decodeJWTToken(held).iat >= decodeJWTToken(stored).iat ? held : stored;
  } catch {
    return stored;
  }
}

/** The same key can be encoded in two ways. */
function isSamePoint(first: string | undefined, second: string): boolean {
  // With no local key there is nothing to match, so checkIsPasswordOutdated treats the password as
  // outdated.
  if (!first) return false;
  const { ProjectivePoint } = secp256k1;
  // Compares curve points instead of text, because the compressed and uncompressed forms of one
  // public key differ as strings.
  return ProjectivePoint.fromHex(first).equals(ProjectivePoint.fromHex(second));
}

// Unreadable items are kept unchanged.
function timestampOf(bytes: Uint8Array): number {
  try {
    return SecretMetadata.fromRawMetadata(bytes, {}).timestamp;
  } catch {
    // Zero sorts such an item first and keeps it in the list; throwing here would stop the whole
    // password change.
    return 0;
  }
}

function keccak256AndHexify(data: Uint8Array): string {
  return bytesToHex(keccak_256(data));
}
