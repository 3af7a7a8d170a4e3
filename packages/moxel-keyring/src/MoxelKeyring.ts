import { Mutex } from '@nembra/controller-host';
import {
  type CreateAccountOptions,
  type KeyringCapabilities,
  KeyringControllerError,
  type KeyringRequest,
  type KeyringResponse,
  KeyringType,
  type KeyringV2,
} from '@nembra/keyring-controller';
import { assertStruct, KeyringCapabilitiesStruct } from '@nembra/keyring-records';
import { MoxelEndowments } from '@nembra/moxel-utils';
import type { Json, KeyringAccount } from '@nembra/primitives';
import * as v from 'valibot';
import { type KeyringAccountV1, migrateAccountV1, normalizeAccount } from './accounts';
import { KeyringAccountRegistry } from './KeyringAccountRegistry';
import { KeyringInternalMoxelClient } from './KeyringClient';
import { MoxelKeyringV1 } from './MoxelKeyringV1';
import { toKeyringRequestWithoutOriginMetadata } from './requests';
import type { MoxelKeyringCallbacks, MoxelKeyringMessenger } from './types';

export const EMPTY_CAPABILITIES: KeyringCapabilities = Object.freeze({ scopes: [] });
/** Older Moxels refuse a request with a field that they do not know. */
export const PLATFORM_VERSION_FOR_KEYRING_REQUEST_WITH_ORIGIN_METADATA = '1.0.0';

export const MoxelKeyringStateStruct = v.looseObject({
  moxelId: v.string(),
  accounts: v.record(v.string(), v.looseObject({ id: v.string(), address: v.string(), type: v.string() })),
  removed: v.optional(v.array(v.string())),
});
export type MoxelKeyringState = {
  moxelId: string;
  accounts: Record<string, KeyringAccount | KeyringAccountV1>;
  /** Accounts that have left, and of which the Moxel has not confirmed that it knows. */
  removed?: string[];
};

export type MoxelKeyringOptions = {
  messenger: MoxelKeyringMessenger;
  callbacks: MoxelKeyringCallbacks;
  /** Whether accounts of no known kind may be held. */
  isAnyAccountTypeAllowed?: boolean;
};

type Interruptible = <Answer>(answer: Promise<Answer>) => Promise<Answer>;

/** Holds the accounts that one Moxel keeps. Their keys are the Moxel's: it makes the accounts, and it signs. */
export class MoxelKeyring implements KeyringV2 {
  readonly type = KeyringType.Moxel;
  readonly #options: MoxelKeyringOptions & { callbacks: Required<Pick<MoxelKeyringCallbacks, 'withLock'>> };
  readonly #registry: KeyringAccountRegistry;
  readonly #lock = new Mutex();
  /** End what waits for the Moxel while the keyring controller waits for it. */
  readonly #interruptions = new Set<(error: Error) => void>();
  readonly #removed = new Set<string>();
  #binding: { moxelId: string; client: KeyringInternalMoxelClient } | undefined;
  #v1: MoxelKeyringV1 | undefined;
  #capabilities: KeyringCapabilities = EMPTY_CAPABILITIES;
  /** What the Moxel's manifest said of its keyring when it was last read. */
  #declared: unknown;
  #changesUnderWay = 0;

  constructor(options: MoxelKeyringOptions) {
    const { callbacks } = options;
    this.#registry = new KeyringAccountRegistry(callbacks);
    this.#options = {
      ...options,
      callbacks: {
        // An object with methods of its class cannot be spread.
        addAccount: (request) => callbacks.addAccount(request),
        redirectUser: (redirect) => callbacks.redirectUser(redirect),
        assertAccountCanBeUsed: (account) => callbacks.assertAccountCanBeUsed(account),
        withLock: (change) => (callbacks.withLock ? callbacks.withLock(change) : this.#lock.run(change)),
        // Of a change that the wallet itself has asked for, the Moxel tells while the controller waits for it, and writes the
        // vault afterwards. To ask the controller for anything then would keep both waiting for each other.
        saveState: async () => (this.#changesUnderWay > 0 ? undefined : callbacks.saveState()),
        removeAccount: async (request) => (this.#changesUnderWay > 0 ? undefined : callbacks.removeAccount(request)),
      },
    };
  }

  get moxelId(): string {
    return this.#requireBinding().moxelId;
  }

  get capabilities(): KeyringCapabilities {
    this.#resolveMode();
    return this.#capabilities;
  }

  /** Of a Moxel that names no capabilities: it speaks the older protocol. */
  get v1(): MoxelKeyringV1 | undefined {
    this.#resolveMode();
    return this.#v1;
  }

  bindMoxelId(moxelId: string): void {
    if (this.#binding && this.#binding.moxelId !== moxelId) {
      throw new Error(`MoxelKeyring bound to '${this.#binding.moxelId}' cannot be rebound to '${moxelId}'`);
    }
    this.#binding ??= {
      moxelId,
      client: new KeyringInternalMoxelClient({ messenger: this.#options.messenger, moxelId }),
    };
  }

  async serialize(): Promise<Json> {
    const held = this.#registry.values();
    const accounts = Object.fromEntries(held.map((each) => [each.id, each]));
    const removed = this.#removed.size > 0 && { removed: [...this.#removed] };
    return { moxelId: this.moxelId, accounts, ...removed } as Json;
  }

  /** Never asks the Moxel, nor for the platform: the wallet opens with its accounts whatever has become of either. */
  async deserialize(state: unknown): Promise<void> {
    assertStruct(state, MoxelKeyringStateStruct);
    const { moxelId, accounts, removed = [] } = state as MoxelKeyringState;
    this.bindMoxelId(moxelId);
    for (const id of this.#registry.keys()) this.#registry.delete(id);
    this.#removed.clear();
    for (const id of removed) this.#removed.add(id);
    for (const account of Object.values(accounts)) this.#registry.set(migrateAccountV1(account));
  }

  async getAccounts(): Promise<KeyringAccount[]> {
    return this.#registry.values();
  }

  async listMoxelAccountIds(): Promise<string[]> {
    return (await this.#requireBinding().client.listAccounts()).map(({ id }) => id);
  }

  hasAccount(id: string): boolean {
    return this.#registry.get(id) !== undefined;
  }

  lookupAccount(id: string): KeyringAccount | undefined {
    return this.#registry.get(id);
  }

  lookupByAddress(address: string): KeyringAccount | undefined {
    const id = this.#registry.getAccountId(address);
    if (id !== undefined) return this.#registry.get(id);
    const accounts = this.#registry.values();
    return accounts.find((account) => account.address.toLowerCase() === address.toLowerCase());
  }

  setAccount(account: KeyringAccount): void {
    this.#registry.set(account);
  }

  removeAccount(id: string): void {
    this.#registry.delete(id);
  }

  /** All of them or none. Those that it holds already are answered as they are, but follow their phrase. */
  createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    const { client } = this.#requireBinding();
    return this.#change(async (orInterrupted) => {
      const { v1 } = this;
      const given = await orInterrupted(v1 ? v1.createAccounts(options) : client.createAccounts(options));
      try {
        const accounts = await this.#sortOut(given.map(normalizeAccount));
        for (const account of accounts) if (this.lookupAccount(account.id) !== account) this.setAccount(account);
        return accounts;
      } catch (error) {
        for (const { id } of given) {
          if (!this.hasAccount(id)) await orInterrupted(client.deleteAccount(id)).catch(() => undefined);
        }
        throw error;
      }
    });
  }

  /** The account leaves at once. Its Moxel is told of it now or, when it does not answer, by `tellRemovals`. */
  async deleteAccount(id: string): Promise<void> {
    this.#requireBinding();
    await this.#change(async () => {
      this.removeAccount(id);
      this.#removed.add(id);
    });
    void this.#tellRemoval(id);
  }

  /** Tells the Moxel again of the accounts that have left and have not come back. Never fails. */
  async tellRemovals(): Promise<void> {
    await Promise.all([...this.#removed].map((id) => this.#tellRemoval(id)));
  }

  /** Waits as long as the Moxel waits for the user. Call it outside the lock of the keyrings, or the wallet cannot lock. */
  async submitRequest(request: KeyringRequest): Promise<KeyringResponse | Json> {
    const { moxelId, client } = this.#requireBinding();
    const account = this.lookupAccount(request.account);
    if (!account) throw new Error(`Account '${request.account}' not found in moxel '${moxelId}'`);
    const { v1 } = this;
    if (v1) {
      const { id, origin, originMetadata, scope, request: asked } = request;
      const { method, params } = asked;
      const metadata = originMetadata === undefined ? {} : { originMetadata };
      return v1.submitMoxelRequest({ id, origin, ...metadata, account, method, params, scope, noPending: false });
    }
    const isRecent = this.#options.messenger.call(
      'MoxelController:isMinimumPlatformVersion',
      moxelId,
      PLATFORM_VERSION_FOR_KEYRING_REQUEST_WITH_ORIGIN_METADATA,
    );
    const hasMetadata = isRecent && request.originMetadata !== undefined;
    return client.submitRequest(hasMetadata ? request : toKeyringRequestWithoutOriginMetadata(request));
  }

  /** Gives up what it is creating: the wallet is about to close, or has waited long enough. */
  interrupt(): void {
    for (const end of this.#interruptions) {
      end(new KeyringControllerError('The Moxel was given no more time', 'invalid-request'));
    }
  }

  /** Ends the keyring: whoever still has it finds no account in it. */
  destroy(): void {
    this.interrupt();
    this.#v1?.destroy();
    for (const id of this.#registry.keys()) this.#registry.delete(id);
  }

  async #tellRemoval(id: string): Promise<void> {
    try {
      if (!this.hasAccount(id)) await this.#requireBinding().client.deleteAccount(id);
      this.#removed.delete(id);
    } catch {
      // It stays in the list for the next time.
    }
  }

  /** The held record of each account, or the new one after it has been looked at. */
  async #sortOut(given: KeyringAccount[]): Promise<KeyringAccount[]> {
    const seen = new Set<string>();
    const accounts: KeyringAccount[] = [];
    for (const account of given) {
      const held = this.lookupAccount(account.id);
      if (held?.address === account.address) {
        // A phrase has another id each time it is imported, and may have left without its accounts.
        accounts.push(held.options.entropySource === account.options.entropySource ? held : account);
        continue;
      }
      await this.#options.callbacks.assertAccountCanBeUsed(account);
      if (seen.has(account.id) || seen.has(account.address)) {
        throw new Error(`Account '${account.id}' is already part of this batch (same address or account ID)`);
      }
      seen.add(account.id).add(account.address);
      accounts.push(account);
    }
    return accounts;
  }

  /** One change at a time. An interrupted one hears no answer any more, and so changes nothing. */
  #change<Result>(work: (orInterrupted: Interruptible) => Promise<Result>): Promise<Result> {
    return this.#options.callbacks.withLock(async () => {
      let end: (error: Error) => void = () => undefined;
      const interruption = new Promise<never>((_, reject) => {
        end = reject;
      });
      interruption.catch(() => undefined);
      this.#interruptions.add(end);
      this.#changesUnderWay += 1;
      try {
        return await work((answer) => Promise.race([answer, interruption]));
      } finally {
        this.#changesUnderWay -= 1;
        this.#interruptions.delete(end);
      }
    });
  }

  // Read when it is needed, so that neither an update of the Moxel nor one that was missing at the unlock is overlooked.
  #resolveMode(): void {
    if (!this.#binding) return;
    const { messenger, callbacks, isAnyAccountTypeAllowed } = this.#options;
    const { moxelId } = this.#binding;
    const moxel = messenger.call('MoxelController:getMoxel', moxelId);
    const declared = moxel?.manifest.initialPermissions[MoxelEndowments.Keyring];
    if (!declared || declared === this.#declared) return;
    this.#declared = declared;
    const capabilities: unknown = 'capabilities' in declared ? declared.capabilities : undefined;
    if (v.is(KeyringCapabilitiesStruct, capabilities)) {
      this.#capabilities = capabilities as KeyringCapabilities;
      this.#v1?.destroy();
      this.#v1 = undefined;
      return;
    }
    this.#capabilities = EMPTY_CAPABILITIES;
    if (this.#v1) return;
    this.#v1 = new MoxelKeyringV1({ messenger, callbacks, registry: this.#registry, isAnyAccountTypeAllowed });
    this.#v1.bindMoxelId(moxelId);
  }

  #requireBinding() {
    if (!this.#binding) throw new Error('The keyring is bound to no Moxel');
    return this.#binding;
  }
}
