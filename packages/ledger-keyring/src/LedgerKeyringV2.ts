/*
 * Offers a `LedgerKeyring` through the account-based keyring interface. The inner keyring holds
 * the accounts, paths and device state, and this class keeps no copy, so changes made through
 * either are seen by both. Creating an account turns the request into a full path, splits that
 * into base path and index, and adds the index to the inner keyring. Account objects are built
 * anew from the stored paths at each call.
 */
import {
  AccountCreationType,
  answerSigningRequest,
  type CreateAccountOptions,
  EthKeyringMethod,
  getAddressOfAccount,
  getUUIDFromAddressOfNormalAccount,
  type KeyringCapabilities,
  KeyringControllerError,
  type KeyringRequest,
  KeyringType,
  type KeyringV2,
} from '@nembra/keyring-controller';
import {
  EthAccountType,
  EthMethod,
  EthScope,
  type Json,
  type KeyringAccount,
  KeyringAccountEntropyTypeOption,
} from '@nembra/primitives';
import { getAddress } from 'viem/utils';
import type { LedgerKeyring } from './LedgerKeyring';
import { getAccountPath, parseDerivationPath, readIndex } from './paths';
import type { LedgerPageEntry } from './types';

/**
 * Serves both as the methods listed on each account and as the list handed over for answering
 * requests, so the two cannot drift apart.
 */
const METHODS = [
  EthMethod.SignTransaction,
  EthMethod.PersonalSign,
  EthMethod.SignTypedDataV4,
  EthKeyringMethod.SignEip7702Authorization,
];

/** The account-based interface of a Ledger keyring. */
export class LedgerKeyringV2 implements KeyringV2 {
  readonly type = KeyringType.Ledger;
  readonly capabilities: KeyringCapabilities = {
    scopes: [EthScope.Eoa],
    bip44: { deriveIndex: true, derivePath: true },
  };

  constructor(
    private readonly inner: LedgerKeyring,
    readonly entropySource: string,
  ) {}

  get bridge() {
    return this.inner.bridge;
  }

  get hdPath(): string {
    return this.inner.hdPath;
  }

  get deviceId(): string {
    return this.inner.deviceId;
  }

  setDeviceId(id: string): void {
    this.inner.setDeviceId(id);
  }

  setHdPath(hdPath: string): void {
    this.inner.setHdPath(hdPath);
  }

  getFirstPage(): Promise<LedgerPageEntry[]> {
    return this.inner.getFirstPage();
  }

  getNextPage(): Promise<LedgerPageEntry[]> {
    return this.inner.getNextPage();
  }

  getPreviousPage(): Promise<LedgerPageEntry[]> {
    return this.inner.getPreviousPage();
  }

  forgetDevice(): void {
    this.inner.forgetDevice();
  }

  async getAccounts(): Promise<KeyringAccount[]> {
    const addresses = await this.inner.getAccounts();
    // The index is read back from each stored path. One account whose path gives no index makes
    // the whole call throw.
    return addresses.map((address) => this.createKeyringAccount(address, this.getIndexForAddress(address)));
  }

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    if (options.type === AccountCreationType.Bip44DerivePath) return this.#createAt(options.derivationPath);
    if (options.type !== AccountCreationType.Bip44DeriveIndex) {
      throw new KeyringControllerError(`The keyring does not create accounts by ${options.type}`, 'unsupported-method');
    }
    // Built from the current base path, so if the path parses back to the same index, `#createAt`
    // leaves the base path as it is.
    return this.#createAt(getAccountPath(this.inner.hdPath, options.groupIndex));
  }

  async deleteAccount(id: string): Promise<void> {
    this.inner.removeAccount(await getAddressOfAccount(this.inner, id));
  }

  submitRequest(request: KeyringRequest): Promise<Json> {
    return answerSigningRequest(this.inner, METHODS, request);
  }

  getIndexForAddress(address: string): number {
    const key = getAddress(address);
    const detail = this.inner.accountDetails[key];
    if (!detail) throw new Error(`Address ${key} not found in account details`);
    if (!detail.hdPath) throw new Error(`No HD path found for address ${key}`);
    const index = readIndex(detail);
    // Compared with undefined because index 0 is valid and belongs to the first account.
    if (index === undefined) throw new Error(`Could not extract index from HD path: ${detail.hdPath}`);
    return index;
  }

  createKeyringAccount(address: string, groupIndex: number): KeyringAccount {
    const key = getAddress(address);
    const derivationPath = this.inner.accountDetails[key]?.hdPath;
    // The account must already be in the inner keyring, since its path is reported as part of the
    // entropy options.
    if (!derivationPath) throw new Error(`No HD path found for address ${key}. Cannot create account.`);
    const { Mnemonic: type } = KeyringAccountEntropyTypeOption;
    return {
      id: getUUIDFromAddressOfNormalAccount(address),
      type: EthAccountType.Eoa,
      address,
      scopes: [...this.capabilities.scopes],
      options: { entropy: { type, id: this.entropySource, groupIndex, derivationPath } },
      methods: [...METHODS],
    };
  }

  async #createAt(path: string): Promise<KeyringAccount[]> {
    const { basePath, index } = parseDerivationPath(path);
    // The first account can belong to two numbering schemes. Any other account switches the keyring to the scheme in
    // which it was listed.
    if (getAccountPath(this.inner.hdPath, index) !== path) this.inner.setHdPath(basePath);
    // `addAccountAt` reads the base path, so the switch has to come first. It also has to finish
    // before the account object is built, which needs the details it stores.
    return [this.createKeyringAccount(await this.inner.addAccountAt(index), index)];
  }
}
