/*
 * Encrypts values on the client and keeps them in a remote store, with separate keys for each
 * recovery phrase. A request first gets the phrase's cipher, made from a signature that the wallet
 * gives only while unlocked. The cipher derives entry keys and seals or opens values, and
 * `#withToken` sends them with a bearer token. Ciphers and signatures are cached in memory until
 * their phrase leaves the wallet or the controller is cleared or destroyed. The state also holds
 * the sync switches and the times of deleted contacts.
 */
import { BaseController, HttpError } from '@nembra/controller-host';
import { type KeyringControllerState, KeyringTypes } from '@nembra/keyring-controller';
import { SIGNABLE_PREFIX } from '@nembra/message-signer';
import { toErrorMessage } from '@nembra/primitives';
import { setupContactSyncingSubscriptions, syncContactsWithUserStorage } from '../contacts/contactSyncing';
import type { ContactSyncingHost, ContactSyncingOptions, ContactWork } from '../contacts/types';
import { askSigner } from '../signer';
import { StorageCipher } from './StorageCipher';
import {
  BACKUPANDSYNC_FEATURES,
  type BackupAndSyncFeature,
  type UserStorageControllerMessenger,
  type UserStorageControllerOptions,
  type UserStorageControllerState,
} from './types';
import { type SealedEntry, UserStorageApi } from './UserStorageApi';

/**
 * The signature of this message opens a phrase's storage. The back end sees the signatures of sign-ins, so this must
 * never be a valid sign-in message.
 */
const STORAGE_KEY_MESSAGE = `${SIGNABLE_PREFIX}user-storage`;

/**
 * Bounds the persisted record of deletions; `noteDeletedContacts` drops the oldest times beyond
 * it.
 */
const MOST_DELETED_CONTACTS = 1_000;

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
/**
 * Progress flags describe work that a restart ends, so a persisted `true` would stay on with
 * nothing left to reset it.
 */
const passing = { ...kept, persist: false };

const metadata = {
  isBackupAndSyncEnabled: kept,
  isBackupAndSyncUpdateLoading: passing,
  isAccountSyncingEnabled: kept,
  isContactSyncingEnabled: kept,
  isContactSyncingInProgress: passing,
  // The keys contain addresses.
  deletedContacts: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
};

/**
 * Maps a feature to its switch in the state. `as const` keeps the field names literal, so a
 * boolean can be assigned through them.
 */
const FIELD_OF = {
  [BACKUPANDSYNC_FEATURES.main]: 'isBackupAndSyncEnabled',
  [BACKUPANDSYNC_FEATURES.accountSyncing]: 'isAccountSyncingEnabled',
  [BACKUPANDSYNC_FEATURES.contactSyncing]: 'isContactSyncingEnabled',
} as const;

/**
 * Builds a new object on each call, so that instances and resets do not share one
 * `deletedContacts` record.
 */
export const getDefaultUserStorageControllerState = (): UserStorageControllerState => ({
  isBackupAndSyncEnabled: true,
  isBackupAndSyncUpdateLoading: false,
  isAccountSyncingEnabled: true,
  isContactSyncingEnabled: true,
  isContactSyncingInProgress: false,
  deletedContacts: {},
});

/** Stores entries for the user in the product's back end, which can neither read nor swap them. */
export class UserStorageController
  extends BaseController<'UserStorageController', UserStorageControllerState, UserStorageControllerMessenger>
  implements ContactSyncingHost
{
  /**
   * Public because the contact syncing code receives this controller as its host.
   * `#abandonContactWork` raises `era`, so work that remembered the earlier number can tell that
   * its wallet is gone.
   */
  readonly contactWork: ContactWork = {
    isApplying: false,
    hasMissedChange: false,
    era: 0,
    running: undefined,
    writes: new Map(),
  };
  readonly #options: UserStorageControllerOptions;
  readonly #contactSyncing: ContactSyncingOptions;
  /**
   * Keyed by `<entropySource>:<message>`; `#forgetKeys` finds a phrase's signatures by that
   * prefix.
   */
  readonly #signatures = new Map<string, string>();
  /**
   * Holds promises instead of finished ciphers, so simultaneous requests for one phrase share one
   * signature and one key derivation.
   */
  readonly #ciphers = new Map<string, Promise<StorageCipher>>();
  /**
   * Created by the first request in `#withToken`, then reused.
   */
  #api: UserStorageApi | undefined;

  /**
   * Restored state is laid over the defaults, so a field that is missing from it gets its default
   * value.
   */
  constructor(options: UserStorageControllerOptions) {
    const { messenger, state, trace } = options;
    super({
      name: 'UserStorageController',
      metadata,
      messenger,
      state: { ...getDefaultUserStorageControllerState(), ...state },
    });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'performGetStorage',
      'performGetStorageAllFeatureEntries',
      'performSetStorage',
      'performBatchSetStorage',
    ]);
    // A locked wallet lists no phrases, so locking deletes all keys.
    messenger.subscribe(
      'KeyringController:stateChange',
      (keyrings: KeyringControllerState['keyrings']) => this.#forgetKeys(keyrings.map(({ metadata: { id } }) => id)),
      ({ keyrings }) => keyrings,
    );
    this.#contactSyncing = {
      getMessenger: () => messenger,
      getUserStorageControllerInstance: () => this,
      trace,
    };
    // Needs `#contactSyncing` to be assigned first.
    setupContactSyncingSubscriptions(this.#contactSyncing);
  }

  /** The value at "<feature>.<key>", or null. Throws if the storage does not answer. */
  async performGetStorage(path: string, entropySource?: string): Promise<string | null> {
    // Read before the cipher is requested, so a malformed path fails without a signature or a
    // request.
    const { feature, key } = readPath(path);
    const cipher = await this.#getCipher(entropySource);
    const entryKey = cipher.toEntryKey(feature, key);
    const data = await this.#withToken(entropySource, (api, token) => api.get(token, feature, entryKey));
    // A missing entry and one that cannot be opened both give null; the second is also reported by
    // `#openEach`. An empty stored value stays an empty string, because `??` replaces only a
    // missing element.
    return data === undefined ? null : ((await this.#openEach(cipher, feature, [{ entryKey, data }]))[0] ?? null);
  }

  /**
   * All values of the feature. Entries that this wallet did not store, or that were changed since, are reported and
   * left out.
   */
  async performGetStorageAllFeatureEntries(feature: string, entropySource?: string): Promise<string[] | null> {
    const cipher = await this.#getCipher(entropySource);
    const { entries, malformed } = await this.#withToken(entropySource, (api, token) => api.list(token, feature));
    // `malformed` is passed on so that one report counts both these entries and those that fail to
    // open.
    const opened = await this.#openEach(cipher, feature, entries, malformed);
    // Null covers an empty feature as well as one where no entry could be opened. If 1 of 3
    // entries fails, the caller gets 2 values.
    return opened.length > 0 ? opened : null;
  }

  /**
   * Writes a batch of one, so single and batch writes share the sealing and the retry.
   */
  async performSetStorage(path: string, value: string, entropySource?: string): Promise<void> {
    const { feature, key } = readPath(path);
    await this.performBatchSetStorage(feature, [[key, value]], entropySource);
  }

  /**
   * Seals all values before the single request, so one that fails to seal stops the whole batch
   * and nothing is sent. The keys here come without the feature prefix that a path has.
   */
  async performBatchSetStorage(
    feature: string,
    entries: [key: string, value: string][],
    entropySource?: string,
  ): Promise<void> {
    // An empty batch needs neither an unlocked wallet nor a session.
    if (entries.length === 0) return;
    const cipher = await this.#getCipher(entropySource);
    const sealed = await Promise.all(
      entries.map(async ([key, value]) => {
        const entryKey = cipher.toEntryKey(feature, key);
        // The value is sealed together with its place. `#openEach` must pass the same pair, or the
        // entry does not open.
        return { entryKey, data: await cipher.seal({ feature, entryKey }, value) };
      }),
    );
    await this.#withToken(entropySource, (api, token) => api.put(token, feature, sealed));
  }

  /**
   * Switching a feature on signs the wallet in first. Switching it off changes neither the session nor the other
   * switches.
   */
  async setIsBackupAndSyncFeatureEnabled(feature: BackupAndSyncFeature, enabled: boolean): Promise<void> {
    // Paired with the reset in `finally`, so a failed sign-in does not leave the flag on.
    this.#setLoading(true);
    try {
      if (enabled && !this.messenger.call('AuthenticationController:isSignedIn')) {
        await this.messenger.call('AuthenticationController:performSignIn');
      }
      // Comes after the sign-in, so a failed one leaves the switch as it was. A feature without a
      // field changes nothing.
      this.update((state) => {
        if (FIELD_OF[feature]) state[FIELD_OF[feature]] = enabled;
      });
    } catch (error) {
      const change = enabled ? 'enable' : 'disable';
      throw new Error(`${this.name} - failed to ${change} ${feature} - ${toErrorMessage(error)}`);
    } finally {
      this.#setLoading(false);
    }
  }

  /**
   * Reads the profile once, so the callbacks of one run report the same `profileId` even if the
   * session changes meanwhile. If the profile cannot be read, no sync starts.
   */
  async syncContactsWithUserStorage(): Promise<void> {
    const { profileId } = await this.messenger.call('AuthenticationController:getSessionProfile');
    const { contactSyncing } = this.#options.config;
    // This is the imported function, not a recursive call; the method of the same name is reached
    // only through `this`.
    await syncContactsWithUserStorage(
      {
        onContactUpdated: () => contactSyncing?.onContactUpdated?.(profileId),
        onContactDeleted: () => contactSyncing?.onContactDeleted?.(profileId),
        onContactSyncErroneousSituation: (description, extra) =>
          contactSyncing?.onContactSyncErroneousSituation?.(profileId, description, extra),
      },
      this.#contactSyncing,
    );
  }

  setContactSyncingInProgress(isInProgress: boolean): void {
    this.update((state) => {
      state.isContactSyncingInProgress = isInProgress;
    });
  }

  /**
   * Merges changes into the record: a time sets or replaces an entry, and undefined or 0 removes
   * it. `{ a: 5, b: undefined }` stores 5 for `a` and deletes `b`.
   */
  noteDeletedContacts(deletions: Record<string, number | undefined>): void {
    this.update((state) => {
      for (const [key, deletedAt] of Object.entries(deletions)) {
        if (deletedAt) state.deletedContacts[key] = deletedAt;
        else delete state.deletedContacts[key];
      }
      // Counted after the merge, so removals in the same batch make room before anything is
      // dropped.
      const all = Object.entries(state.deletedContacts);
      if (all.length <= MOST_DELETED_CONTACTS) return;
      // Sorts the newest first. With 1,001 times the smallest is cut off, and that contact loses
      // its protection against an older copy.
      const latest = all.sort(([, left], [, right]) => right - left).slice(0, MOST_DELETED_CONTACTS);
      state.deletedContacts = Object.fromEntries(latest);
    });
  }

  /** Deletes everything that belongs to one wallet, and stops its syncs. */
  clearState(): void {
    this.#abandonContactWork();
    // Without a list no source counts as held, so the keys of all phrases go.
    this.#forgetKeys();
    this.update(() => getDefaultUserStorageControllerState());
  }

  override destroy(): void {
    this.#abandonContactWork();
    this.#forgetKeys();
    super.destroy();
  }

  /** The next wallet must neither join nor wait for a running sync, which a slow back end can block for long. */
  #abandonContactWork(): void {
    // A counter instead of a flag, so work from two wallets ago still differs from the current
    // one.
    this.contactWork.era += 1;
    // Drops the reference; this alone does not halt a sync that is under way.
    this.contactWork.running = undefined;
    this.contactWork.writes.clear();
  }

  #setLoading(isLoading: boolean): void {
    this.update((state) => {
      state.isBackupAndSyncUpdateLoading = isLoading;
    });
  }

  /** Sends a request again with a new token if the back end refuses the first one. */
  async #withToken<Result>(
    entropySource: string | undefined,
    ask: (api: UserStorageApi, token: string) => Promise<Result>,
  ): Promise<Result> {
    this.#api ??= new UserStorageApi({ ...this.#options.config, fetchFunction: this.#options.fetchFunction });
    // A function, because the second attempt must ask for the token again after signing in.
    const getToken = () => this.messenger.call('AuthenticationController:getBearerToken', entropySource);
    try {
      // The `await` is needed: without it, a rejected request would bypass the `catch` and there
      // would be no retry.
      return await ask(this.#api, await getToken());
    } catch (error) {
      // Only a 401 leads to a second attempt; other statuses and network failures go straight to
      // the caller.
      if (!(error instanceof HttpError) || error.httpStatus !== 401) throw error;
      await this.messenger.call('AuthenticationController:performSignIn');
      // Outside the `try`, so a second 401 is thrown and cannot loop. `ask` may run twice and must
      // be repeatable.
      return ask(this.#api, await getToken());
    }
  }

  /** Skips entries that cannot be decrypted: the back end may have invented them. */
  async #openEach(cipher: StorageCipher, feature: string, entries: SealedEntry[], malformed = 0): Promise<string[]> {
    // `allSettled` keeps one bad entry from hiding the others, and keeps the order of `entries`.
    const values = await Promise.allSettled(
      entries.map(({ entryKey, data }) => cipher.open({ feature, entryKey }, data)),
    );
    // Wiped keys decrypt nothing, so the storage would seem empty.
    if (cipher.isWiped) throw new Error('The wallet was locked meanwhile');
    // Failed entries leave no gap, so a value's position may no longer match that of its entry.
    const opened = values.flatMap((value) => (value.status === 'fulfilled' ? [value.value] : []));
    // With 5 entries of which 4 open, and 2 malformed ones, this is 2 + 5 - 4 = 3.
    const unreadable = malformed + values.length - opened.length;
    if (unreadable > 0) this.#report(`${unreadable} entries of "${feature}" could not be opened`);
    return opened;
  }

  /**
   * Gives the phrase's cipher, and creates it on the first request. The default resolves to an id,
   * so calls without a source share the cache entry of the first phrase. The keys come from the
   * signature, so a phrase must sign the message the same way each time to find its entries again.
   */
  #getCipher(entropySource = this.#getFirstSource()): Promise<StorageCipher> {
    const known = this.#ciphers.get(entropySource);
    if (known) return known;
    const cipher = this.#moxelSignMessage(STORAGE_KEY_MESSAGE, entropySource).then((signature) =>
      StorageCipher.create(this.#options.crypto, signature),
    );
    // Set in the same turn as the lookup above, so no other call can slip in between and start a
    // second cipher.
    this.#ciphers.set(entropySource, cipher);
    // A failure, such as a locked wallet, must not stay cached. The comparison spares a newer
    // cipher that has taken this one's place meanwhile.
    cipher.catch(() => this.#ciphers.get(entropySource) === cipher && this.#ciphers.delete(entropySource));
    return cipher;
  }

  async #moxelSignMessage(message: string, entropySource: string): Promise<string> {
    // Checked before the cache is read, so a locked wallet does not hand out a cached signature.
    this.#requireUnlocked();
    const cacheKey = `${entropySource}:${message}`;
    const signature =
      this.#signatures.get(cacheKey) ??
      (await askSigner((request) => this.messenger.call('MoxelController:handleRequest', request), {
        method: 'signMessage',
        params: { entropySource, message },
      }));
    // The wallet may lock while the signer works. Caching the signature then would bring back a
    // key after `#forgetKeys` had run.
    this.#requireUnlocked();
    this.#signatures.set(cacheKey, signature);
    return signature;
  }

  #requireUnlocked(): void {
    if (this.messenger.call('KeyringController:getState').isUnlocked) return;
    throw new Error('#moxelSignMessage - unable to call moxel, wallet is locked');
  }

  /**
   * Takes the first HD key ring in the wallet's order and passes over other types, such as QR
   * ones.
   */
  #getFirstSource(): string {
    const { keyrings } = this.messenger.call('KeyringController:getState');
    return keyrings.find(({ type }) => type === KeyringTypes.hd)?.metadata.id ?? '';
  }

  /** Deletes the keys of phrases that are no longer in the wallet. */
  #forgetKeys(heldSources: readonly string[] = []): void {
    // The colon marks the end of the source, so holding `ab` does not keep the signatures of
    // `abc`. Deleting from a Map during its iteration is allowed.
    for (const cacheKey of this.#signatures.keys()) {
      if (!heldSources.some((source) => cacheKey.startsWith(`${source}:`))) this.#signatures.delete(cacheKey);
    }
    for (const [source, cipher] of this.#ciphers) {
      if (heldSources.includes(source)) continue;
      this.#ciphers.delete(source);
      // The cipher may still be in creation, so it is wiped as soon as it is made. The empty
      // handler prevents an unhandled rejection, as a failed creation leaves nothing to wipe.
      cipher.then(
        (made) => made.wipe(),
        () => undefined,
      );
    }
  }

  /**
   * Captures the problem without throwing, so the caller goes on with the entries that it could
   * open.
   */
  #report(message: string): void {
    this.messenger.captureException(new Error(`${this.name} - ${message}`));
  }
}

/**
 * Splits at the first dot, so a key may contain dots but a feature may not: `contacts.a.b` gives
 * `contacts` and `a.b`. A path without a dot (-1) or with a leading dot (0) is refused.
 */
function readPath(path: string): { feature: string; key: string } {
  const end = path.indexOf('.');
  if (end < 1) throw new Error('A path of the user storage has a feature and a key');
  return { feature: path.slice(0, end), key: path.slice(end + 1) };
}
