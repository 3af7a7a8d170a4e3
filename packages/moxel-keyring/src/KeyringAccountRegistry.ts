import type { KeyringAccount } from '@nembra/primitives';
import { normalizeAccountAddress } from './accounts';

/** The accounts of one Moxel, by their id and by their address. */
export class KeyringAccountRegistry {
  readonly #accounts = new Map<string, KeyringAccount>();
  readonly #idsByAddress = new Map<string, string>();

  set(account: KeyringAccount): void {
    this.delete(account.id);
    this.#accounts.set(account.id, account);
    this.#idsByAddress.set(normalizeAccountAddress(account), account.id);
  }

  get(id: string): KeyringAccount | undefined {
    return this.#accounts.get(id);
  }

  delete(id: string): void {
    const account = this.#accounts.get(id);
    if (!account) return;
    this.#accounts.delete(id);
    const address = normalizeAccountAddress(account);
    if (this.#idsByAddress.get(address) === id) this.#idsByAddress.delete(address);
  }

  getAccountId(address: string): string | undefined {
    return this.#idsByAddress.get(address);
  }

  keys(): string[] {
    return [...this.#accounts.keys()];
  }

  values(): KeyringAccount[] {
    return [...this.#accounts.values()];
  }
}
