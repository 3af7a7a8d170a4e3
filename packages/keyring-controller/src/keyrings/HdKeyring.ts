import { mapInTurns } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';
import type { HDKey } from '@scure/bip32';
import { walletLocked } from '../errors';
import { invalidPhrase, isValidMnemonic, mnemonicPhraseToBytes, uint8ArrayToMnemonic } from '../mnemonic';
import { type KeyringCrypto, KeyringTypes, type MnemonicBytes } from '../types';
import { copyNodeKey, deriveEvmAccountsNode, deriveSeed, getNodeAddress } from './derivation';
import { LocalKeyring, requireByAddress } from './LocalKeyring';

export type HdKeyringOptions = { mnemonic: MnemonicBytes; numberOfAccounts?: number };

type HdAccount = { index: number; address: string };
type HdSecrets = { mnemonic: MnemonicBytes; seed: Uint8Array; accountsNode?: HDKey };
type StoredHdKeyring = { mnemonic: string; accounts: HdAccount[] };

/** The EVM accounts of one recovery phrase, in the order of their indices. */
export class HdKeyring extends LocalKeyring {
  static readonly type = KeyringTypes.hd;
  readonly type = KeyringTypes.hd;

  readonly #crypto: KeyringCrypto;
  #secrets: HdSecrets | undefined;
  // Addresses are stored with the indices, so that unlocking a wallet with many accounts need not derive them.
  #accounts: HdAccount[] = [];

  constructor({ crypto }: { crypto: KeyringCrypto }) {
    super();
    this.#crypto = crypto;
  }

  /** A copy of the recovery phrase. */
  get mnemonic(): MnemonicBytes {
    return Uint8Array.from(this.#requireSecrets().mnemonic);
  }

  /** A copy of the BIP-39 seed. */
  get seed(): Uint8Array {
    return Uint8Array.from(this.#requireSecrets().seed);
  }

  async serialize(): Promise<Json> {
    const mnemonic = uint8ArrayToMnemonic(this.#requireSecrets().mnemonic);
    return { mnemonic, accounts: this.#accounts.map((account) => ({ ...account })) } satisfies StoredHdKeyring;
  }

  async deserialize(data: unknown): Promise<void> {
    const { mnemonic, accounts, numberOfAccounts = 0 } = (data ?? {}) as Partial<StoredHdKeyring & HdKeyringOptions>;
    const phrase = (mnemonic as unknown) instanceof Uint8Array ? uint8ArrayToMnemonic(mnemonic as never) : mnemonic;
    // A phrase from the vault, which has accounts, was already checked when it was stored.
    if (typeof phrase !== 'string' || !(accounts || isValidMnemonic(phrase))) throw invalidPhrase();
    const bytes = mnemonicPhraseToBytes(phrase);
    this.#secrets = { mnemonic: bytes, seed: await deriveSeed(bytes, this.#crypto) };
    this.#accounts = (accounts ?? []).map((account) => ({ ...account }));
    await this.addAccounts(numberOfAccounts);
  }

  async getAccounts(): Promise<string[]> {
    return this.#accounts.map(({ address }) => address);
  }

  /** The account's index in the derivation path. */
  getGroupIndex(address: string): number {
    return requireByAddress(this.#accounts, address).index;
  }

  getGroupIndices(): number[] {
    return this.#accounts.map(({ index }) => index);
  }

  /** Adds accounts after the last index. */
  async addAccounts(count: number): Promise<string[]> {
    const first = (this.#accounts.at(-1)?.index ?? -1) + 1;
    const indices = Array.from({ length: count }, (_, offset) => first + offset);
    return mapInTurns(indices, (index) => this.addAccountAt(index));
  }

  /** The address at an index, even if its account was not added. */
  getAddressAt(index: number): string {
    return getNodeAddress(this.#deriveAccount(index));
  }

  /** Returns the account at an index, and adds it if needed. */
  addAccountAt(index: number): string {
    const present = this.#accounts.find((account) => account.index === index);
    if (present) return present.address;
    const address = this.getAddressAt(index);
    this.#accounts = [...this.#accounts, { index, address }].sort((left, right) => left.index - right.index);
    return address;
  }

  removeAccount(address: string): void {
    const removed = requireByAddress(this.#accounts, address);
    this.#accounts = this.#accounts.filter((account) => account !== removed);
  }

  wipe(): void {
    this.#secrets?.mnemonic.fill(0);
    this.#secrets?.seed.fill(0);
    this.#secrets?.accountsNode?.wipePrivateData();
    this.#secrets = undefined;
  }

  protected async copyPrivateKey(address: string): Promise<Uint8Array> {
    return copyNodeKey(this.#deriveAccount(requireByAddress(this.#accounts, address).index), address);
  }

  #deriveAccount(index: number): HDKey {
    const secrets = this.#requireSecrets();
    secrets.accountsNode ??= deriveEvmAccountsNode(secrets.seed);
    return secrets.accountsNode.deriveChild(index);
  }

  #requireSecrets(): HdSecrets {
    if (!this.#secrets) throw walletLocked();
    return this.#secrets;
  }
}
