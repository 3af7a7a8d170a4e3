import { Mutex } from '@nembra/controller-host';
import { getEncryptionEntropy } from '@nembra/moxel-rpc-methods';
import type { MoxelControllerState } from '@nembra/moxel-utils';
import { type Json, rpcErrors, tryParseJson } from '@nembra/primitives';
import type { DerivationOptions, EncryptedVault, EncryptionKey } from '@nembra/vault-encryptor';
import type { MoxelControllerMessenger, MoxelControllerOptions } from './types';

/** Used for a stored state that does not name its key derivation. */
export const LEGACY_ENCRYPTION_KEY_DERIVATION_OPTIONS: DerivationOptions = Object.freeze({
  algorithm: 'PBKDF2',
  params: { iterations: 10_000 },
});
export const STATE_DEBOUNCE_TIMEOUT = 500;

type Field = 'moxelStates' | 'unencryptedMoxelStates';
type Entry = {
  /** One for each field: encrypted state waits for the unlock, and must not delay the unencrypted one. */
  mutexes: Record<Field, Mutex>;
  /** The key of the encrypted state, for the given salt. */
  key?: EncryptionKey;
  salt?: string;
  /** The current values by field. */
  values: Partial<Record<Field, Json>>;
  /** The fields with changes that are not written yet. */
  changed: Set<Field>;
  /** Locks the running write, which still needs the key. */
  writes: Mutex;
  timer?: ReturnType<typeof setTimeout>;
};
type Options = Pick<MoxelControllerOptions, 'stateEncryptor' | 'getSeed'> & {
  messenger: MoxelControllerMessenger;
  read(): MoxelControllerState;
  write(field: Field, moxelId: string, text: string | undefined): void;
};

/** Stores the states of Moxels. While the wallet is locked, neither a key nor a decrypted state is in memory. */
export class StoredStates {
  readonly #options: Options;
  readonly #entries = new Map<string, Entry>();

  constructor(options: Options) {
    this.#options = options;
    options.messenger.subscribe('KeyringController:lock', () => this.#lock());
  }

  get(moxelId: string, isEncrypted: boolean): Promise<Json> {
    const entry = this.#entryOf(moxelId);
    const field = fieldOf(isEncrypted);
    return entry.mutexes[field].run(async () => {
      const known = entry.values[field];
      if (known !== undefined) return known;
      const text = this.#options.read()[field][moxelId];
      if (text === undefined) return null;
      const value = isEncrypted ? await this.#decrypt(moxelId, entry, text) : (tryParseJson(text) as Json);
      entry.values[field] = value;
      return value;
    });
  }

  update(moxelId: string, value: Json, isEncrypted: boolean): Promise<void> {
    const entry = this.#entryOf(moxelId);
    const field = fieldOf(isEncrypted);
    return entry.mutexes[field].run(async () => {
      // The key is loaded now, so that the change can still be written while the wallet is being locked.
      if (isEncrypted) await this.#getKey(moxelId, entry);
      if (this.#entries.get(moxelId) !== entry) return;
      entry.values[field] = value;
      entry.changed.add(field);
      entry.timer ??= setTimeout(() => this.#write(moxelId, entry), STATE_DEBOUNCE_TIMEOUT);
    });
  }

  clear(moxelId: string, isEncrypted: boolean): Promise<void> {
    const entry = this.#entryOf(moxelId);
    const field = fieldOf(isEncrypted);
    return entry.mutexes[field].run(async () => {
      delete entry.values[field];
      entry.changed.delete(field);
      this.#options.write(field, moxelId, undefined);
    });
  }

  /** Writes all pending changes. */
  async flush(): Promise<void> {
    await Promise.all([...this.#entries].map(([moxelId, entry]) => this.#write(moxelId, entry)));
  }

  /** Drops the cached state of one Moxel or of all, with unwritten changes. */
  drop(moxelId?: string): void {
    for (const [id, entry] of [...this.#entries]) {
      if (moxelId !== undefined && id !== moxelId) continue;
      clearTimeout(entry.timer);
      this.#entries.delete(id);
      entry.key?.bytes.fill(0);
    }
  }

  #entryOf(moxelId: string): Entry {
    const entry = this.#entries.get(moxelId) ?? {
      mutexes: { moxelStates: new Mutex(), unencryptedMoxelStates: new Mutex() },
      values: {},
      changed: new Set(),
      writes: new Mutex(),
    };
    this.#entries.set(moxelId, entry);
    return entry;
  }

  #write(moxelId: string, entry: Entry): Promise<void> {
    clearTimeout(entry.timer);
    entry.timer = undefined;
    return entry.writes.run(() => this.#writeChanged(moxelId, entry));
  }

  async #writeChanged(moxelId: string, entry: Entry): Promise<void> {
    const { stateEncryptor, write } = this.#options;
    for (const field of [...entry.changed]) {
      entry.changed.delete(field);
      const value = entry.values[field];
      if (field === 'unencryptedMoxelStates') write(field, moxelId, JSON.stringify(value));
      else if (entry.key) {
        const { salt } = entry;
        const record = await stateEncryptor.encryptWithKey(entry.key, value);
        // The state may have been cleared or changed again meanwhile.
        const isCurrent = this.#entries.get(moxelId) === entry && entry.values[field] === value;
        if (isCurrent) write(field, moxelId, JSON.stringify({ ...record, salt }));
      }
    }
  }

  async #decrypt(moxelId: string, entry: Entry, text: string): Promise<Json> {
    const {
      salt,
      keyMetadata = LEGACY_ENCRYPTION_KEY_DERIVATION_OPTIONS,
      ...record
    } = (tryParseJson(text) ?? {}) as EncryptedVault;
    const corrupted = () => rpcErrors.internal('Failed to decrypt moxel state, the state must be corrupted.');
    if (typeof salt !== 'string') throw corrupted();
    const key = await this.#getKey(moxelId, entry, { salt, keyMetadata });
    try {
      return (await this.#options.stateEncryptor.decryptWithKey(key, { ...record, keyMetadata })) as Json;
    } catch {
      throw corrupted();
    }
  }

  /** Waits for the unlock. Without it, a state in a locked wallet would look damaged. */
  async #getKey(
    moxelId: string,
    entry: Entry,
    made?: { salt: string; keyMetadata: DerivationOptions },
  ): Promise<EncryptionKey> {
    if (entry.key && (!made || entry.salt === made.salt)) return entry.key;
    const { messenger, stateEncryptor, getSeed } = this.#options;
    if (!messenger.call('KeyringController:getState').isUnlocked) await messenger.waitUntil('KeyringController:unlock');
    const salt = made?.salt ?? stateEncryptor.generateSalt();
    const seed = await getSeed();
    const entropy = getEncryptionEntropy({ moxelId, seed });
    seed.fill(0);
    const key = await stateEncryptor.keyFromPassword(entropy, salt, true, made?.keyMetadata);
    entry.key = key;
    entry.salt = salt;
    return key;
  }

  async #lock(): Promise<void> {
    const wipe = async (moxelId: string, entry: Entry) => {
      await this.#write(moxelId, entry);
      if (this.#options.messenger.call('KeyringController:getState').isUnlocked) return;
      entry.key?.bytes.fill(0);
      entry.key = undefined;
      delete entry.values.moxelStates;
    };
    // Waits for running operations: a state that is just being decrypted would come out wrong with a wiped key.
    const entries = [...this.#entries];
    await Promise.all(entries.map(([id, entry]) => entry.mutexes.moxelStates.run(() => wipe(id, entry))));
  }
}

const fieldOf = (isEncrypted: boolean): Field => (isEncrypted ? 'moxelStates' : 'unencryptedMoxelStates');
