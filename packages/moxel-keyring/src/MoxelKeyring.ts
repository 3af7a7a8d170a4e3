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
/** Older Moxels refuse a request with an unknown field. */
export const PLATFORM_VERSION_FOR_KEYRING_REQUEST_WITH_ORIGIN_METADATA = '1.0.0';

export const MoxelKeyringStateStruct = v.looseObject({
  moxelId: v.string(),
  accounts: v.record(v.string(), v.looseObject({ id: v.string(), address: v.string(), type: v.string() })),
  removed: v.optional(v.array(v.string())),
});
export type MoxelKeyringState = {
  moxelId: string;
  accounts: Record<string, KeyringAccount | KeyringAccountV1>;
  /** Removed accounts whose removal the Moxel has not confirmed yet. */
  removed?: string[];
};

export type MoxelKeyringOptions = {
  messenger: MoxelKeyringMessenger;
  callbacks: MoxelKeyringCallbacks;
  /** Whether accounts of unknown types are accepted. */
  isAnyAccountTypeAllowed?: boolean;
};

type Interruptible = <Answer>(answer: Promise<Answer>) => Promise<Answer>;

/** Holds the accounts that one Moxel keeps. The Moxel has their keys: it creates the accounts and signs. */
export class MoxelKeyring implements KeyringV2 {
  readonly type = KeyringType.Moxel;
  readonly #options: MoxelKeyringOptions & { callbacks: Required<Pick<MoxelKeyringCallbacks, 'withLock'>> };
  readonly #registry: KeyringAccountRegistry;
  readonly #lock = new Mutex();
  /** Reject pending requests to the Moxel, so that the keyring controller need not wait for them. */
  readonly #interruptions = new Set<(error: Error) => void>();
  readonly #removed = new Set<string>();
  #binding: { moxelId: string; client: KeyringInternalMoxelClient } | undefined;
  #v1: MoxelKeyringV1 | undefined;
  #capabilities: KeyringCapabilities = EMPTY_CAPABILITIES;
  /** The keyring permission in the Moxel's manifest when it was last read. */
  #declared: unknown;
  #changesUnderWay = 0;

  constructor(options: MoxelKeyringOptions) {
    const { callbacks } = options;
    this.#registry = new KeyringAccountRegistry(callbacks);
    this.#options = {
      ...options,
      callbacks: {
        // The callbacks may be methods of a class, which a spread would lose.
        addAccount: (request) => callbacks.addAccount(request),
        redirectUser: (redirect) => callbacks.redirectUser(redirect),
        assertAccountCanBeUsed: (account) => callbacks.assertAccountCanBeUsed(account),
        withLock: (change) => (callbacks.withLock ? callbacks.withLock(change) : this.#lock.run(change)),
        // During a change that the wallet requested, the controller waits for the Moxel and stores the vault
        // afterwards. Calling the controller now would block both.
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

  /** Set for a Moxel without capabilities, which uses the older protocol. */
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

  /** This must not call the Moxel or its platform: the wallet has to unlock even if either is missing. */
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

  /** Creates all accounts or none. Existing ones are returned as they are, but with the current id of their phrase. */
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

  /** Removes the account at once. The Moxel is notified now, or later by `tellRemovals` if it does not answer. */
  async deleteAccount(id: string): Promise<void> {
    this.#requireBinding();
    await this.#change(async () => {
      this.removeAccount(id);
      this.#removed.add(id);
    });
    void this.#tellRemoval(id);
  }

  /** Notifies the Moxel again of removed accounts that were not added back. It never throws. */
  async tellRemovals(): Promise<void> {
    await Promise.all([...this.#removed].map((id) => this.#tellRemoval(id)));
  }

  /**
   * Waits as long as the Moxel waits for the user. Call it outside the keyrings' lock, or the wallet cannot be locked.
   */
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

  /** Stops creating accounts, because the wallet is being locked or has waited long enough. */
  interrupt(): void {
    for (const end of this.#interruptions) {
      end(new KeyringControllerError('The Moxel was given no more time', 'invalid-request'));
    }
  }

  /** Ends the keyring. A caller that still has it finds no accounts in it. */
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
      // The account stays in the list for the next attempt.
    }
  }

  /** The existing record of each account, or the new one after it was checked. */
  async #sortOut(given: KeyringAccount[]): Promise<KeyringAccount[]> {
    const seen = new Set<string>();
    const accounts: KeyringAccount[] = [];
    for (const account of given) {
      const held = this.lookupAccount(account.id);
      if (held?.address === account.address) {
        // A phrase gets a new id each time it is imported, and may have been removed without its accounts.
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

  /** Runs one change at a time. An interrupted one ignores later answers, so it changes nothing. */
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

  // The manifest is read on each use, as the Moxel may have been updated, or missing at the unlock.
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
