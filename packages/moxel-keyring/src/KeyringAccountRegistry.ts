/*
 * Keeps two maps in step: accounts by id, and ids by normalized address. Both `set` and `delete`
 * start with `#take`, which clears an account's old entries. The listeners run only after the maps
 * have changed.
 */
import type { KeyringAccount } from '@nembra/primitives';
import { normalizeAccountAddress } from './accounts';
import type { MoxelKeyringCallbacks } from './types';

/** The accounts of one Moxel, by id and by address. */
export class KeyringAccountRegistry {
  readonly #listeners: Pick<MoxelKeyringCallbacks, 'onRegister' | 'onUnregister'>;
  readonly #accounts = new Map<string, KeyringAccount>();
  readonly #idsByAddress = new Map<string, string>();

  constructor(listeners: Pick<MoxelKeyringCallbacks, 'onRegister' | 'onUnregister'> = {}) {
    this.#listeners = listeners;
  }

  set(account: KeyringAccount): void {
    // Taking the old record first removes its address too, so an update with a new address leaves
    // no stale entry.
    const isNew = !this.#take(account.id);
    this.#accounts.set(account.id, account);
    this.#idsByAddress.set(normalizeAccountAddress(account), account.id);
    if (isNew) this.#listeners.onRegister?.(account.id);
  }

  get(id: string): KeyringAccount | undefined {
    return this.#accounts.get(id);
  }

  delete(id: string): void {
    if (this.#take(id)) this.#listeners.onUnregister?.(id);
  }

  /**
   * The match is exact, so the address must already be normalized.
   */
  getAccountId(address: string): string | undefined {
    return this.#idsByAddress.get(address);
  }

  keys(): string[] {
    return [...this.#accounts.keys()];
  }

  values(): KeyringAccount[] {
    return [...this.#accounts.values()];
  }

  #take(id: string): boolean {
    const account = this.#accounts.get(id);
    if (!account) return false;
    this.#accounts.delete(id);
    const address = normalizeAccountAddress(account);
    // If accounts a and b were set with one address, it points to b, and removing a must keep it.
    if (this.#idsByAddress.get(address) === id) this.#idsByAddress.delete(address);
    return true;
  }
}
