/*
 * Finds the right inner keyring through two maps: keyrings by Moxel id, and Moxel ids by account
 * id. The inner keyrings fill the second map themselves through `onRegister` and `onUnregister`,
 * so both must change together. A keyring is made for an account offer or a restored state, and is
 * dropped when it is found empty with no offer pending. Messages, requests and address resolution
 * need the inner keyring's `v1` interface and throw where it is absent.
 */
import { Mutex } from '@nembra/controller-host';
import { KeyringType } from '@nembra/keyring-controller';
import { KeyringEvent } from '@nembra/keyring-records';
import type { MoxelJsonRpcRequest } from '@nembra/moxel-utils';
import { AnyAccountType, type InternalAccount, type Json, type KeyringAccount } from '@nembra/primitives';
import { type KeyringAccountV1, normalizeAccountAddress } from './accounts';
import { MoxelKeyring } from './MoxelKeyring';
import type { MoxelKeyringV1, MoxelRequest } from './MoxelKeyringV1';
import type { MoxelKeyringMessenger, MultiMoxelKeyringCallbacks } from './types';

export const MOXEL_KEYRING_NAME = 'MoxelKeyring';

/** Only the values are used. */
type MultiMoxelKeyringState = {
  /**
   * `serialize` uses the account id as the key. The account may still be in the older format
   * without `scopes`, and is then handed to the inner keyring as it is.
   */
  accounts: Record<string, { moxelId: string; account: KeyringAccount | KeyringAccountV1 }>;
};

/**
 * An account together with the keyring that holds it, as `#getAccount` finds them.
 */
type Holder = { moxelId: string; keyring: MoxelKeyring; account: KeyringAccount };

/**
 * One keyring for the accounts of all Moxels that report them by messages. It contains a keyring for each Moxel with
 * accounts, and passes every message, request and removal to the right one.
 */
export class MultiMoxelKeyring {
  readonly name = MOXEL_KEYRING_NAME;
  readonly state = null;
  readonly type = KeyringType.Moxel;
  readonly #messenger: MoxelKeyringMessenger;
  /**
   * A keyring in this map can be empty for a while, as long as an offer is pending.
   */
  readonly #keyrings = new Map<string, MoxelKeyring>();
  /** The Moxel of each account. */
  readonly #owners = new Map<string, string>();
  readonly #callbacks: MultiMoxelKeyringCallbacks;
  readonly #isAnyAccountTypeAllowed: boolean;
  /**
   * Shared by the inner keyrings through `withLock`, because a lock in each of them would not
   * order the changes of different Moxels.
   */
  readonly #accountLock = new Mutex();
  /**
   * Separate from the account lock, so that creating a keyring does not wait for an account change
   * in progress.
   */
  readonly #creationLock = new Mutex();
  /** The number of pending new accounts by Moxel. Each may still be added to a keyring that is empty now. */
  readonly #offers = new Map<string, number>();

  constructor({
    messenger,
    callbacks,
    isAnyAccountTypeAllowed = false,
  }: {
    messenger: MoxelKeyringMessenger;
    callbacks: MultiMoxelKeyringCallbacks;
    /** Whether accounts of unknown types are accepted. */
    isAnyAccountTypeAllowed?: boolean;
  }) {
    this.#messenger = messenger;
    this.#callbacks = callbacks;
    this.#isAnyAccountTypeAllowed = isAnyAccountTypeAllowed;
  }

  /**
   * Also true for a keyring that is still empty because its first offer is undecided.
   */
  hasMoxelId(moxelId: string): boolean {
    return this.#keyrings.has(moxelId);
  }

  /** Each account in the wallet's own format. */
  async getAccounts(): Promise<InternalAccount[]> {
    // The lists are read in parallel, but the result keeps the order of the map, with the accounts
    // of one Moxel together.
    const lists = [...this.#keyrings].map(async ([moxelId, keyring]) =>
      (await keyring.getAccounts()).map((account) => this.#transformToInternalAccount(account, moxelId)),
    );
    return (await Promise.all(lists)).flat();
  }

  async serialize(): Promise<MultiMoxelKeyringState> {
    // `#getAccount` throws if an owner entry has no matching keyring or account, so a mismatch
    // stops the save instead of silently leaving an account out.
    const holders = [...this.#owners.keys()].map((id) => this.#getAccount(id));
    return {
      accounts: Object.fromEntries(holders.map(({ moxelId, account }) => [account.id, { moxelId, account }])),
    };
  }

  /**
   * Replaces everything held before, except that a missing state changes nothing.
   */
  async deserialize(state: MultiMoxelKeyringState | undefined): Promise<void> {
    if (!state) return;
    const groups = new Map<string, Record<string, KeyringAccount | KeyringAccountV1>>();
    for (const { moxelId, account } of Object.values(state.accounts)) {
      // Entries a and c of Moxel K and b of Moxel O become K: {a, c} and O: {b}. If an id occurs
      // twice for one Moxel, the later entry wins.
      groups.set(moxelId, { ...groups.get(moxelId), [account.id]: account });
    }
    for (const keyring of this.#keyrings.values()) keyring.destroy();
    this.#keyrings.clear();
    // Must happen before the loop below, in which the restored accounts register their owners
    // again.
    this.#owners.clear();
    for (const [moxelId, accounts] of groups) {
      const keyring = await this.#getOrCreateKeyring(moxelId);
      await keyring.deserialize({ moxelId, accounts });
      // Drops the keyring again if it holds no account after loading.
      await this.#removeMoxelKeyringIfEmpty(moxelId);
    }
  }

  /** A Moxel without a keyring gets one only when it offers an account. */
  async handleKeyringMoxelMessage(moxelId: string, message: MoxelJsonRpcRequest): Promise<Json> {
    const isOffer = message.method === KeyringEvent.AccountCreated;
    // Counted before the first `await`, so that a clean-up that starts while this offer is pending
    // leaves the keyring in place.
    if (isOffer) this.#countOffer(moxelId, 1);
    try {
      const keyring = isOffer ? await this.#getOrCreateKeyring(moxelId) : this.#keyrings.get(moxelId);
      if (!keyring) throw new Error(`MoxelKeyring - Received a message for an unknown moxel keyring '${moxelId}'`);
      return await getKeyringV1For(keyring, 'messages').handleKeyringMoxelMessage(message);
    } finally {
      if (isOffer) {
        // The count must fall before the clean-up, or this offer would itself keep the empty
        // keyring. Both steps also run when the offer fails.
        this.#countOffer(moxelId, -1);
        await this.#removeMoxelKeyringIfEmpty(moxelId);
      }
    }
  }

  async resolveAccountAddress(moxelId: string, scope: string, request: Json) {
    const keyring = this.#keyrings.get(moxelId);
    if (!keyring) throw new Error(`Unable to resolve account address: unknown Moxel ID: ${moxelId}`);
    return getKeyringV1For(keyring, 'address resolution').resolveAccountAddress(scope, request);
  }

  /** The Moxel must answer at once. */
  async submitRequest({
    account: accountId,
    originMetadata,
    ...request
  }: Omit<MoxelRequest, 'account' | 'noPending'> & { account: string }): Promise<Json> {
    // The caller gives only the id. The Moxel's keyring gets the whole account record instead.
    const { keyring, account } = this.#getAccount(accountId);
    return getKeyringV1For(keyring, 'requests').submitMoxelRequest({
      ...request,
      ...(originMetadata !== undefined && { originMetadata }),
      account,
      noPending: true,
    });
  }

  async removeAccount(address: string): Promise<void> {
    // Owners are recorded by account id and not by address, so the keyrings are searched in turn.
    // The first match ends the search.
    for (const [moxelId, keyring] of this.#keyrings) {
      const account = keyring.lookupByAddress(address);
      if (!account) continue;
      await keyring.deleteAccount(account.id);
      return this.#removeMoxelKeyringIfEmpty(moxelId);
    }
    throw new Error(`Account '${address}' not found`);
  }

  /** Tells each Moxel which of its accounts the user has selected. */
  async setSelectedAccounts(accountIds: string[]): Promise<void> {
    // A Moxel without a selected account gets an empty list, which clears its earlier selection.
    // With a owned by K and b by O, selecting b and an unknown id sends [] to K and [b] to O.
    // Keyrings without `v1` are skipped and cause no error.
    await Promise.all(
      [...this.#keyrings].map(([moxelId, { v1 }]) =>
        v1?.setSelectedAccounts(accountIds.filter((id) => this.#owners.get(id) === moxelId)),
      ),
    );
  }

  async #getOrCreateKeyring(moxelId: string): Promise<MoxelKeyring> {
    const known = this.#keyrings.get(moxelId);
    if (known) return known;
    // The steps inside contain an `await` between the look-up and `set`, so without the lock two
    // offers could each make a keyring, and the second would replace the first.
    return this.#creationLock.run(async () => {
      // Another call may have created the keyring while this one waited.
      const made = this.#keyrings.get(moxelId);
      if (made) return made;
      const callbacks = this.#callbacks;
      const keyring = new MoxelKeyring({
        messenger: this.#messenger,
        isAnyAccountTypeAllowed: this.#isAnyAccountTypeAllowed,
        callbacks: {
          addAccount: (offer) => callbacks.addAccount(offer),
          removeAccount: (request) => callbacks.removeAccount(request),
          saveState: () => callbacks.saveState(),
          redirectUser: (redirect) => callbacks.redirectUser(redirect),
          assertAccountCanBeUsed: (account) => this.#assertAccountCanBeUsed(account),
          // The keyring reports only the account id. The Moxel id comes from this closure.
          onRegister: (id) => this.#owners.set(id, moxelId),
          onUnregister: (id) => this.#owners.delete(id),
          withLock: (change) => this.#accountLock.run(change),
        },
      });
      await keyring.deserialize({ moxelId, accounts: {} });
      // Stored only after `deserialize` has finished, so that no other call finds a keyring that
      // is not ready. If that step throws, nothing is stored.
      this.#keyrings.set(moxelId, keyring);
      return keyring;
    });
  }

  async #removeMoxelKeyringIfEmpty(moxelId: string): Promise<void> {
    const keyring = this.#keyrings.get(moxelId);
    // Does nothing for a Moxel that has no keyring, has a counted offer, or still holds accounts.
    if (!keyring || this.#offers.has(moxelId) || (await keyring.getAccounts()).length > 0) return;
    this.#keyrings.delete(moxelId);
    keyring.destroy();
  }

  #countOffer(moxelId: string, change: 1 | -1): void {
    const count = (this.#offers.get(moxelId) ?? 0) + change;
    // Two offers count 1, 2, then 1 as the first ends, and the entry disappears with the second. A
    // stored 0 would be wrong, since the clean-up asks only whether an entry exists.
    if (count > 0) this.#offers.set(moxelId, count);
    else this.#offers.delete(moxelId);
  }

  async #assertAccountCanBeUsed(account: KeyringAccount): Promise<void> {
    const { id, type } = account;
    if (!this.#isAnyAccountTypeAllowed && type === AnyAccountType.Account) {
      throw new Error(`Cannot create generic account '${id}'`);
    }
    // Covers the accounts of all Moxels in this keyring, while the address check below asks the
    // app about the whole wallet.
    if (this.#owners.has(id)) throw new Error(`Account '${id}' already exists`);
    // EVM addresses are compared in lower case, so 0xAB and 0xab are the same. Other addresses
    // keep their case.
    const address = normalizeAccountAddress(account);
    if (await this.#callbacks.addressExists(address)) throw new Error(`Account address '${address}' already exists`);
  }

  #getAccount(id: string): Holder {
    const moxelId = this.#owners.get(id);
    const keyring = moxelId === undefined ? undefined : this.#keyrings.get(moxelId);
    // An owner without a keyring means that the two maps disagree, so it gets a different error
    // from an unknown id.
    if (moxelId !== undefined && !keyring) throw new Error(`No keyring found for moxel '${moxelId}'`);
    const account = keyring?.lookupAccount(id);
    if (moxelId === undefined || !keyring || !account) {
      throw new Error(`Unable to get account: unknown account ID: '${id}'`);
    }
    return { moxelId, keyring, account };
  }

  #transformToInternalAccount(account: KeyringAccount, moxelId: string): InternalAccount {
    // If no record comes back, the account is still listed, only without the `moxel` entry in its
    // metadata.
    const moxel = this.#messenger.call('MoxelController:getMoxel', moxelId);
    return {
      ...account,
      address: normalizeAccountAddress(account),
      metadata: {
        name: '',
        importTime: 0,
        lastSelected: 0,
        keyring: { type: this.type },
        ...(moxel && { moxel: { id: moxelId, name: moxel.manifest.proposedName, enabled: moxel.enabled } }),
      },
    };
  }
}

/**
 * `purpose` only completes the error message, as in "is not asked for requests here".
 */
function getKeyringV1For(keyring: MoxelKeyring, purpose: string): MoxelKeyringV1 {
  if (keyring.v1) return keyring.v1;
  throw new Error(`The Moxel '${keyring.moxelId}' names its capabilities and is not asked for ${purpose} here`);
}
