import type { Json } from '@nembra/primitives';
import { KeyringControllerError } from '../errors';
import { KeyringTypes } from '../types';
import { copyNodeKey, deriveNode, getNodeAddress } from './derivation';
import { LocalKeyring, requireByAddress } from './LocalKeyring';

/**
 * The derivation path of a phrase's money account, outside the range that wallets search for accounts. Users keep money
 * there, so it must never change.
 */
export const MONEY_DERIVATION_PATH = "m/44'/60'/66639'/0/0";

type StoredMoneyKeyring = { entropySource: string; address?: string };

/** The money account of one recovery phrase. The phrase itself is stored only in its HD keyring. */
export class MoneyKeyring extends LocalKeyring {
  static readonly type = KeyringTypes.money;
  readonly type = KeyringTypes.money;

  readonly #getSeed: (entropySource: string) => Promise<Uint8Array>;
  #entropySource = '';
  #address: string | undefined;

  constructor({ getSeed }: { getSeed: (entropySource: string) => Promise<Uint8Array> }) {
    super();
    this.#getSeed = getSeed;
  }

  /** The id of the HD keyring that holds the phrase. */
  get entropySource(): string {
    return this.#entropySource;
  }

  async serialize(): Promise<Json> {
    return { entropySource: this.#entropySource, ...(this.#address && { address: this.#address }) };
  }

  async deserialize(data: unknown): Promise<void> {
    const { entropySource, address } = (data ?? {}) as Partial<StoredMoneyKeyring>;
    if (!entropySource) {
      throw new KeyringControllerError('A money keyring belongs to a recovery phrase', 'invalid-request');
    }
    this.#address = address ?? getNodeAddress(await this.#deriveAccount(entropySource));
    this.#entropySource = entropySource;
  }

  async getAccounts(): Promise<string[]> {
    return this.#address ? [this.#address] : [];
  }

  removeAccount(address: string): void {
    requireByAddress(this.#listAccounts(), address);
    this.#address = undefined;
  }

  /** The keyring stores no secret, but without an address it can no longer request the seed and sign. */
  wipe(): void {
    this.#address = undefined;
  }

  protected async copyPrivateKey(address: string): Promise<Uint8Array> {
    requireByAddress(this.#listAccounts(), address);
    return copyNodeKey(await this.#deriveAccount(this.#entropySource), address);
  }

  async #deriveAccount(entropySource: string) {
    const seed = await this.#getSeed(entropySource);
    const node = deriveNode(seed, MONEY_DERIVATION_PATH);
    seed.fill(0);
    return node;
  }

  #listAccounts(): { address: string }[] {
    return this.#address ? [{ address: this.#address }] : [];
  }
}

export function isMoneyKeyring(keyring: { type: string }): keyring is MoneyKeyring {
  return keyring.type === KeyringTypes.money;
}
