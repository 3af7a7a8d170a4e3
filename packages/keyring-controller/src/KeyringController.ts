import { BaseController, Mutex } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';
import {
  type EncryptedVault,
  type Encryptor,
  EncryptorErrorMessage,
  isWholeVault,
  matchesChecksum,
  parseJson,
  parseVault,
  stringifyVault,
} from '@nembra/vault-encryptor';
import type { TransactionSerializable } from 'viem';
import { KeyringControllerError, KeyringControllerErrorMessage, walletLocked } from './errors';
import { findKeyringOfAccount } from './findKeyringOfAccount';
import { HdKeyring } from './keyrings/HdKeyring';
import { isMoneyKeyring } from './keyrings/MoneyKeyring';
import { createMnemonic } from './mnemonic';
import {
  AccountImportStrategy,
  type AddKeyringRules,
  type DeviceSignature,
  type Eip7702AuthorizationToSign,
  type Keyring,
  type KeyringBuilder,
  type KeyringControllerAccess,
  type KeyringControllerMessenger,
  type KeyringControllerMethods,
  type KeyringControllerState,
  type KeyringCrypto,
  type KeyringEntry,
  type KeyringMetadata,
  type KeyringSelector,
  KeyringTypes,
  type KeyringV2,
  type KeyringV2Builder,
  type MessageToSign,
  type MnemonicBytes,
  type SelectedKeyring,
  type SignedTransaction,
  type SigningGate,
  type TypedMessageToSign,
  type TypedMessageVersion,
  type VaultCredentials,
} from './types';

/** A keyring as stored in the vault. */
type StoredKeyring = { type: string; data: Json; metadata: KeyringMetadata };

/** A keyring of the unlocked wallet. One that could not be rebuilt stays in its stored form. */
type HeldKeyring = { metadata: KeyringMetadata; keyring: Keyring } | { unreadable: StoredKeyring };

/** What a vault contains, and the vault itself: the stored one or its backup. */
type DecryptedVault<Content = unknown> = { content: Content; vault: string };

export type KeyringControllerOptions = {
  messenger: KeyringControllerMessenger;
  state?: Partial<KeyringControllerState>;
  encryptor: Encryptor;
  crypto: KeyringCrypto;
  keyringBuilders: readonly KeyringBuilder[];
  keyringV2Builders: readonly KeyringV2Builder[];
  signingGate?: SigningGate;
  /** Returns the last vault that was stored apart from this controller's state. Must not fail. */
  readBackup?: () => Promise<string | undefined>;
  /** Called with the type of a stored keyring that cannot be used at the moment. */
  onUnreadableKeyring?: (type: string) => void;
};

/** Keyrings that are removed with their last account. Otherwise the vault would keep a secret that nothing uses. */
const SECRET_KEYRING_TYPES: readonly string[] = [KeyringTypes.hd, KeyringTypes.simple, KeyringTypes.money];

const metadata = {
  vault: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true },
  isUnlocked: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true },
  keyrings: { persist: false, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

/**
 * Holds the wallet's keys: encrypted in its state, and decrypted in memory only while unlocked. All signatures are made
 * here.
 */
export class KeyringController
  extends BaseController<'KeyringController', KeyringControllerState, KeyringControllerMessenger>
  implements KeyringControllerMethods
{
  readonly #encryptor: Encryptor;
  readonly #crypto: KeyringCrypto;
  readonly #keyringBuilders: readonly KeyringBuilder[];
  readonly #keyringV2Builders: readonly KeyringV2Builder[];
  readonly #signingGate: SigningGate;
  readonly #readBackup: () => Promise<string | undefined>;
  readonly #onUnreadableKeyring: (type: string) => void;
  readonly #lock = new Mutex();
  readonly #views = new WeakMap<Keyring, KeyringV2>();
  /** Every keyring that may still contain secrets. */
  readonly #built = new Set<Keyring>();
  #held: readonly HeldKeyring[] = [];
  /** The vault's exported key, while the wallet is unlocked. */
  #vaultKey: string | undefined;

  constructor({
    messenger,
    state,
    encryptor,
    crypto,
    keyringBuilders,
    keyringV2Builders,
    signingGate = (_signature, sign) => sign(),
    readBackup = async () => undefined,
    onUnreadableKeyring = () => undefined,
  }: KeyringControllerOptions) {
    super({
      name: 'KeyringController',
      metadata,
      messenger,
      // A wallet always starts locked, whatever else was stored.
      state: { ...(state?.vault && { vault: state.vault }), isUnlocked: false, keyrings: [] },
    });
    this.#encryptor = encryptor;
    this.#crypto = crypto;
    this.#keyringBuilders = keyringBuilders;
    this.#keyringV2Builders = keyringV2Builders;
    this.#signingGate = signingGate;
    this.#readBackup = readBackup;
    this.#onUnreadableKeyring = onUnreadableKeyring;
    messenger.registerMethodActionHandlers(this, [
      'isUnlocked',
      'submitPassword',
      'submitEncryptionKey',
      'setLocked',
      'verifyPassword',
      'changePassword',
      'exportEncryptionKey',
      'createNewVaultAndKeychain',
      'createNewVaultAndRestore',
      'exportSeedPhrase',
      'exportAccount',
      'getAccounts',
      'persistAllKeyrings',
      'withKeyring',
      'withKeyringV2',
      'withKeyringUnsafe',
      'withKeyringV2Unsafe',
      'withController',
      'getKeyringsByType',
      'getKeyringForAccount',
      'addNewKeyring',
      'importAccountWithStrategy',
      'removeAccount',
      'signTransaction',
      'signEip7702Authorization',
      'signMessage',
      'signPersonalMessage',
      'signTypedMessage',
    ]);
  }

  isUnlocked(): boolean {
    return this.state.isUnlocked;
  }

  submitPassword(password: string): Promise<void> {
    return this.#inTurn(async () => {
      const { content, vault } = await this.#decrypt((text) => this.#encryptor.decryptWithDetail(password, text));
      // A vault that the password opens is sound, so an older one gets its checksum now.
      const sound = stringifyVault(parseVault(vault));
      await this.#open({ content: content.vault, vault: sound, vaultKey: content.exportedKeyString });
    });
  }

  submitEncryptionKey(encryptionKey: string): Promise<void> {
    return this.#inTurn(async () => {
      await this.#open({ ...(await this.#decryptWithKey(encryptionKey)), vaultKey: encryptionKey });
    });
  }

  setLocked(): Promise<void> {
    return this.#closeInTurn(async () => {
      this.#wipe();
      if (!this.state.isUnlocked) return;
      this.update((state) => {
        state.isUnlocked = false;
        state.keyrings = [];
      });
      this.messenger.publish('KeyringController:lock');
    });
  }

  async verifyPassword(password: string): Promise<void> {
    await this.#decrypt((text) => this.#encryptor.decrypt(password, text));
  }

  changePassword(newPassword: string): Promise<void> {
    return this.#inTurn(async () => {
      this.#requireUnlocked();
      const content = await this.#serialize(this.#held);
      const { vault, exportedKeyString } = await this.#encryptWithPassword(newPassword, content);
      this.#vaultKey = exportedKeyString;
      this.update((state) => {
        state.vault = vault;
      });
    });
  }

  async exportEncryptionKey(): Promise<string> {
    return this.#requireUnlocked();
  }

  /** Replaces the existing wallet with a new one that has a new recovery phrase. */
  createNewVaultAndKeychain(password: string): Promise<void> {
    return this.#createVault(password, createMnemonic(this.#crypto.randomBytes));
  }

  /** Replaces the existing wallet with the one of this phrase. An invalid phrase changes nothing. */
  createNewVaultAndRestore(password: string, mnemonic: MnemonicBytes): Promise<void> {
    return this.#createVault(password, mnemonic);
  }

  /** Deletes the wallet for good. Only its recovery phrase can restore it. */
  deleteVault(): Promise<void> {
    return this.#closeInTurn(async () => {
      const { isUnlocked } = this.state;
      this.#wipe();
      this.update(() => ({ isUnlocked: false, keyrings: [] }));
      if (isUnlocked) this.messenger.publish('KeyringController:lock');
    });
  }

  async exportSeedPhrase(credentials: VaultCredentials, keyringId?: string): Promise<MnemonicBytes> {
    await this.#verify(credentials);
    this.#requireUnlocked();
    const [primary] = this.#held;
    const selected = keyringId === undefined ? primary : this.#list().find(({ metadata: { id } }) => id === keyringId);
    if (!selected || !('keyring' in selected) || !(selected.keyring instanceof HdKeyring)) {
      throw new KeyringControllerError('There is no recovery phrase under this id', 'keyring-not-found');
    }
    return selected.keyring.mnemonic;
  }

  async exportAccount(credentials: VaultCredentials, address: string): Promise<string> {
    await this.#verify(credentials);
    const keyring = await this.getKeyringForAccount(address);
    if (!keyring.exportAccount) throw unsupported('exportAccount');
    return keyring.exportAccount(address);
  }

  async getAccounts(): Promise<string[]> {
    return this.state.keyrings.flatMap(({ accounts }) => accounts);
  }

  persistAllKeyrings(): Promise<void> {
    return this.#inTurn(async () => {
      this.#requireUnlocked();
      await this.#store(this.#held, await this.#serialize(this.#held));
    });
  }

  withKeyring<Result>(
    selector: KeyringSelector,
    operation: (selected: SelectedKeyring) => Promise<Result>,
  ): Promise<Result> {
    return this.#change(() => this.withKeyringUnsafe(selector, operation));
  }

  withKeyringV2<Result>(
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<Result>,
  ): Promise<Result> {
    return this.#change(() => this.withKeyringV2Unsafe(selector, operation));
  }

  /**
   * Runs the operation at once and does not store its changes. Use it for reading, and for requests that wait for a
   * device or the user.
   */
  async withKeyringUnsafe<Result>(
    selector: KeyringSelector,
    operation: (selected: SelectedKeyring) => Promise<Result>,
  ): Promise<Result> {
    this.#requireUnlocked();
    return operation(select(this.#list(), selector));
  }

  async withKeyringV2Unsafe<Result>(
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<Result>,
  ): Promise<Result> {
    this.#requireUnlocked();
    return operation(select(this.#listV2(), selector));
  }

  withController<Result>(operation: (access: KeyringControllerAccess) => Promise<Result>): Promise<Result> {
    const list = () => this.#list();
    return this.#change(() =>
      operation({
        get keyrings() {
          return list();
        },
        addNewKeyring: (type, options) => this.#add(type, options),
      }),
    );
  }

  getKeyringsByType(type: string): Keyring[] {
    this.#requireUnlocked();
    return this.#list().flatMap(({ keyring }) => (keyring.type === type ? [keyring] : []));
  }

  async getKeyringForAccount(address: string): Promise<Keyring> {
    this.#requireUnlocked();
    const entries = await Promise.all(
      this.#list().map(async ({ keyring }) => ({
        keyring,
        type: keyring.type,
        accounts: await keyring.getAccounts(),
      })),
    );
    const holder = findKeyringOfAccount(entries, address);
    if (holder) return holder.keyring;
    throw new KeyringControllerError('No keyring holds this address', 'account-not-found');
  }

  addNewKeyring(type: string, options?: unknown, rules?: AddKeyringRules): Promise<KeyringMetadata> {
    return this.#change(() => this.#add(type, options, rules));
  }

  importAccountWithStrategy(strategy: AccountImportStrategy, [privateKey]: [privateKey: string]): Promise<string> {
    return this.#change(async () => {
      if (strategy !== AccountImportStrategy.privateKey) throw unsupported(strategy);
      const { id } = await this.#add(KeyringTypes.simple, [privateKey]);
      const [address] = await select(this.#list(), { id }).keyring.getAccounts();
      return address!;
    });
  }

  async removeAccount(address: string): Promise<void> {
    await this.#change(async () => {
      const keyring = await this.getKeyringForAccount(address);
      if (!keyring.removeAccount) throw unsupported('removeAccount');
      await keyring.removeAccount(address);
    });
    this.messenger.publish('KeyringController:accountRemoved', address);
  }

  // Signing must not hold the lock: a device may wait long for its owner, and the wallet must be able to lock
  // meanwhile.

  async signTransaction(
    transaction: TransactionSerializable,
    from: string,
    options?: Record<string, unknown>,
  ): Promise<SignedTransaction> {
    const keyring = await this.getKeyringForAccount(from);
    if (!keyring.signTransaction) throw unsupported('signTransaction');
    return this.#sign(keyring, from, 'transaction', () => keyring.signTransaction!(from, transaction, options));
  }

  async signEip7702Authorization({
    chainId,
    contractAddress,
    from,
    nonce,
  }: Eip7702AuthorizationToSign): Promise<string> {
    const keyring = await this.getKeyringForAccount(from);
    if (!keyring.signEip7702Authorization) throw unsupported('signEip7702Authorization');
    return this.#sign(keyring, from, 'authorization', () =>
      keyring.signEip7702Authorization!(from, [chainId, contractAddress, nonce]),
    );
  }

  async signMessage({ from, data }: MessageToSign): Promise<string> {
    const keyring = await this.getKeyringForAccount(from);
    if (!keyring.signMessage) throw unsupported('signMessage');
    return this.#sign(keyring, from, 'message', () => keyring.signMessage!(from, data));
  }

  async signPersonalMessage({ from, data }: MessageToSign): Promise<string> {
    const keyring = await this.getKeyringForAccount(from);
    if (!keyring.signPersonalMessage) throw unsupported('signPersonalMessage');
    return this.#sign(keyring, from, 'message', () => keyring.signPersonalMessage!(from, data));
  }

  async signTypedMessage({ from, data }: TypedMessageToSign, version: TypedMessageVersion): Promise<string> {
    const keyring = await this.getKeyringForAccount(from);
    if (!keyring.signTypedData) throw unsupported('signTypedData');
    const message = version !== 'V1' && typeof data === 'string' ? JSON.parse(data) : data;
    return this.#sign(keyring, from, 'typed-data', () => keyring.signTypedData!(from, message, { version }));
  }

  #sign<Result>(
    keyring: Keyring,
    address: string,
    kind: DeviceSignature['kind'],
    sign: () => Promise<Result>,
  ): Promise<Result> {
    const interrupt = () => keyring.interrupt?.();
    return this.#signingGate({ address, keyringType: keyring.type, kind, interrupt }, sign);
  }

  override destroy(): void {
    this.#interrupt();
    this.#wipe();
    super.destroy();
  }

  // Pairing a device and listing its accounts hold the lock, and the device may never answer. Interrupt repeatedly,
  // because another such operation may be next in the queue.
  async #closeInTurn(operation: () => Promise<void>): Promise<void> {
    this.#interrupt();
    const again = setInterval(() => this.#interrupt(), 200);
    try {
      await this.#inTurn(operation);
    } finally {
      clearInterval(again);
    }
  }

  #interrupt(): void {
    for (const keyring of this.#built) keyring.interrupt?.();
  }

  #wipe(): void {
    this.#vaultKey = undefined;
    this.#wipeUnheld();
  }

  // Removing a keyring is not enough: a caller that still has the object could go on signing with it.
  #wipeUnheld(): void {
    // An operation that was running during `destroy` may have restored keyrings.
    if (!this.#vaultKey) this.#held = [];
    const held = new Set(this.#list().map(({ keyring }) => keyring));
    for (const keyring of this.#built) {
      if (held.has(keyring)) continue;
      this.#built.delete(keyring);
      keyring.wipe?.();
    }
  }

  /**
   * Runs one operation at a time. Keyrings that it refused, removed, replaced or rolled back are wiped before it
   * resolves.
   */
  #inTurn<Result>(operation: () => Promise<Result>): Promise<Result> {
    return this.#lock.run(() => operation().finally(() => this.#wipeUnheld()));
  }

  /** Runs an operation that may change keyrings. Its changes are stored completely, or undone completely. */
  #change<Result>(operation: () => Promise<Result>): Promise<Result> {
    return this.#inTurn(async () => {
      this.#requireUnlocked();
      const held = this.#held;
      const before = await this.#serialize(held);
      try {
        const result = await operation();
        const kept = await this.#withoutEmptied();
        const after = await this.#serialize(kept);
        if (!isSame(before, after)) await this.#store(kept, after);
        return result;
      } catch (error) {
        await this.#putBack(held, before);
        throw error;
      }
    });
  }

  async #putBack(held: readonly HeldKeyring[], before: readonly StoredKeyring[]): Promise<void> {
    this.#held = await Promise.all(
      held.map(async (item, place) => {
        const stored = before[place]!;
        const now = await this.#serialize([item]).catch(() => undefined);
        return now && isSame(now, [stored]) ? item : this.#rebuild(stored);
      }),
    );
  }

  async #add(
    type: string,
    options: unknown,
    { mayCoverImportedKeys = false }: AddKeyringRules = {},
  ): Promise<KeyringMetadata> {
    const added = { keyring: await this.#build(type, options), metadata: this.#createMetadata() };
    const accounts = await added.keyring.getAccounts();
    for (const { keyring } of this.#list()) {
      if (mayCoverImportedKeys && keyring.type === KeyringTypes.simple) continue;
      const present = await keyring.getAccounts();
      if (accounts.some((address) => holdsAddress(present, address))) {
        throw new KeyringControllerError(KeyringControllerErrorMessage.DuplicatedAccount, 'duplicate-account');
      }
    }
    this.#held = [...this.#held, added];
    return added.metadata;
  }

  /** The keyrings, except those whose last account was removed by the current operation. */
  async #withoutEmptied(): Promise<readonly HeldKeyring[]> {
    const hadAccounts = new Set(
      this.state.keyrings.filter(({ accounts }) => accounts.length > 0).map(({ metadata: { id } }) => id),
    );
    const kept: HeldKeyring[] = [];
    for (const [place, item] of this.#held.entries()) {
      const isKept =
        // The primary phrase is the wallet, so it stays even without accounts.
        place === 0 ||
        'unreadable' in item ||
        !SECRET_KEYRING_TYPES.includes(item.keyring.type) ||
        !hadAccounts.has(item.metadata.id) ||
        (await item.keyring.getAccounts()).length > 0;
      if (isKept) kept.push(item);
    }
    const ids = new Set(kept.map((item) => ('unreadable' in item ? item.unreadable : item).metadata.id));
    // A money account cannot sign without its phrase.
    return kept.filter(
      (item) => 'unreadable' in item || !isMoneyKeyring(item.keyring) || ids.has(item.keyring.entropySource),
    );
  }

  async #createVault(password: string, mnemonic: MnemonicBytes): Promise<void> {
    await this.#closeInTurn(async () => {
      const keyring = await this.#build(KeyringTypes.hd, { mnemonic, numberOfAccounts: 1 });
      const held = [{ keyring, metadata: this.#createMetadata() }];
      const { vault, exportedKeyString } = await this.#encryptWithPassword(password, await this.#serialize(held));
      await this.#become({ held, vault, vaultKey: exportedKeyString });
    });
  }

  async #open({ content, vault, vaultKey }: DecryptedVault & { vaultKey: string }): Promise<void> {
    const stored = Array.isArray(content) ? (content as StoredKeyring[]) : [];
    const held = await Promise.all(stored.map((item) => this.#rebuild(item)));
    if (!held.some((item) => 'keyring' in item)) {
      throw new KeyringControllerError(EncryptorErrorMessage.InvalidVault, 'invalid-vault');
    }
    await this.#become({ held, vaultKey, vault });
  }

  async #become({
    held,
    vault,
    vaultKey,
  }: {
    held: readonly HeldKeyring[];
    vault: string;
    vaultKey: string;
  }): Promise<void> {
    const keyrings = await describe(held);
    this.#held = held;
    this.#vaultKey = vaultKey;
    this.update((state) => {
      state.vault = vault;
      state.keyrings = keyrings;
      state.isUnlocked = true;
    });
    this.messenger.publish('KeyringController:unlock');
  }

  /** Encrypts the keyrings with the kept key, then replaces the vault and the keyrings in one update. */
  async #store(held: readonly HeldKeyring[], content: readonly StoredKeyring[]): Promise<void> {
    const key = await this.#encryptor.importKey(this.#requireUnlocked());
    // Keep the salt and options that the key was derived with, or the password could not open the new vault.
    const { salt, keyMetadata } = parseVault(this.#getVault());
    const record = await this.#encryptor.encryptWithKey(key, content);
    const vault = stringifyVault({ ...record, salt, keyMetadata });
    const keyrings = await describe(held);
    this.#held = held;
    this.update((state) => {
      state.vault = vault;
      state.keyrings = keyrings;
    });
  }

  async #encryptWithPassword(password: string, content: readonly StoredKeyring[]) {
    if (password === '') throw new KeyringControllerError('A wallet needs a password', 'empty-password');
    return this.#encryptor.encryptWithDetail(password, content);
  }

  async #decryptWithKey(encryptionKey: string): Promise<DecryptedVault> {
    const key = await this.#encryptor.importKey(encryptionKey);
    return this.#decrypt((text) => this.#encryptor.decryptWithKey(key, parseVault(text)));
  }

  /**
   * Decrypts the vault. If a letter of it may be damaged, its backup helps, but only where the same password or key opens
   * both.
   */
  async #decrypt<Content>(decrypt: (vault: string) => Promise<Content>): Promise<DecryptedVault<Content>> {
    const stored = this.#getVault();
    const open = async (vault: string) => ({ content: await decrypt(vault), vault });
    if (matchesChecksum(stored)) return open(stored);
    const backup = await this.#readBackup();
    if (!backup || backup === stored || !isWholeVault(backup)) return open(stored);
    const older = await open(backup).catch((error: unknown) => ({ error }));
    if ('error' in older) return open(stored).catch(() => Promise.reject(older.error));
    try {
      // The backup may lack a newly imported key, so the vault's own content comes first. It needs the backup's salt: a
      // key opens a vault with a damaged salt too, and the password would never open it again.
      return await open(withSaltOf(backup, stored));
    } catch {
      // A changed password has another salt, and an older backup must not let the old one in.
      return stored.includes(parseVault(backup).salt) ? older : open(stored);
    }
  }

  async #verify(credentials: VaultCredentials): Promise<void> {
    if ('password' in credentials) await this.verifyPassword(credentials.password);
    else await this.#decryptWithKey(credentials.encryptionKey);
  }

  async #build(type: string, data: unknown): Promise<Keyring> {
    const builder = this.#keyringBuilders.find((candidate) => candidate.type === type);
    if (!builder) throw new KeyringControllerError(`No keyring of type ${type} can be built`, 'unknown-keyring-type');
    const keyring = builder();
    this.#built.add(keyring);
    if (data !== undefined) await keyring.deserialize(data);
    return keyring;
  }

  async #rebuild(stored: StoredKeyring): Promise<HeldKeyring> {
    try {
      return { keyring: await this.#build(stored.type, stored.data), metadata: stored.metadata };
    } catch {
      this.#onUnreadableKeyring(stored.type);
      return { unreadable: stored };
    }
  }

  #serialize(held: readonly HeldKeyring[]): Promise<StoredKeyring[]> {
    return Promise.all(
      held.map(async (item) => {
        if ('unreadable' in item) return item.unreadable;
        return { type: item.keyring.type, data: await item.keyring.serialize(), metadata: item.metadata };
      }),
    );
  }

  #list(): SelectedKeyring[] {
    return this.#held.filter((item) => 'keyring' in item);
  }

  #listV2(): SelectedKeyring<KeyringV2>[] {
    return this.#list().flatMap(({ keyring, metadata }) => {
      const builder = this.#keyringV2Builders.find(({ type }) => type === keyring.type);
      const view = this.#views.get(keyring) ?? builder?.(keyring, metadata);
      if (!view) return [];
      this.#views.set(keyring, view);
      return [{ keyring: view, metadata }];
    });
  }

  #createMetadata(): KeyringMetadata {
    return { id: this.#crypto.randomUuid(), name: '' };
  }

  #getVault(): string {
    if (this.state.vault) return this.state.vault;
    throw new KeyringControllerError(KeyringControllerErrorMessage.NoPreviousVault, 'no-vault');
  }

  // Storing while the keyrings are not in memory would replace the real wallet with an empty one.
  #requireUnlocked(): string {
    if (this.state.isUnlocked && this.#vaultKey) return this.#vaultKey;
    throw walletLocked();
  }
}

/** The content of a vault, with all that a password needs to open it from the backup. */
function withSaltOf(backup: string, vault: string): string {
  const { cipher, iv } = parseJson(vault) as EncryptedVault;
  return stringifyVault({ ...parseVault(backup), cipher, iv });
}

async function describe(held: readonly HeldKeyring[]): Promise<KeyringEntry[]> {
  const readable = held.filter((item) => 'keyring' in item);
  return Promise.all(
    readable.map(async ({ keyring, metadata: { id, name } }) => ({
      type: keyring.type,
      accounts: await keyring.getAccounts(),
      metadata: { id, name },
      ...(keyring instanceof HdKeyring && { groupIndices: keyring.getGroupIndices() }),
    })),
  );
}

function select<Instance extends { type: string }>(
  keyrings: SelectedKeyring<Instance>[],
  selector: KeyringSelector<Instance>,
): SelectedKeyring<Instance> {
  const found = (() => {
    if ('id' in selector) return keyrings.find(({ metadata: { id } }) => id === selector.id);
    if ('filter' in selector) return keyrings.find(({ keyring, metadata: of }) => selector.filter(keyring, of));
    return keyrings.filter(({ keyring }) => keyring.type === selector.type)[selector.index ?? 0];
  })();
  if (!found) throw new KeyringControllerError('There is no such keyring', 'keyring-not-found');
  return found;
}

function holdsAddress(accounts: readonly string[], address: string): boolean {
  return accounts.some((held) => held.toLowerCase() === address.toLowerCase());
}

function isSame(left: readonly StoredKeyring[], right: readonly StoredKeyring[]): boolean {
  return JSON.stringify(left) === JSON.stringify(right);
}

function unsupported(method: string): KeyringControllerError {
  return new KeyringControllerError(`The keyring does not offer ${method}`, 'unsupported-method');
}
