/*
 * Wraps a QR key ring in an interface where accounts are objects with ids instead of bare
 * addresses. The inner key ring holds the device and the accounts, and paging and naming go
 * straight to it. Creation turns the options into an index, deletion turns an id back into an
 * address, and signing requests go to a shared helper together with the permitted methods.
 */
import {
  AccountCreationType,
  answerSigningRequest,
  type CreateAccountOptions,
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
import type { QrKeyring } from './QrKeyring';
import type { QrDeviceMode, QrPageEntry } from './types';

/**
 * Listed on each account and also passed to `answerSigningRequest`, so both use the same methods.
 */
const METHODS = [EthMethod.SignTransaction, EthMethod.PersonalSign, EthMethod.SignTypedDataV4];

/** The account-based interface of a QR keyring. */
export class QrKeyringV2 implements KeyringV2 {
  readonly type = KeyringType.Qr;
  readonly capabilities: KeyringCapabilities = {
    scopes: [EthScope.Eoa],
    bip44: { deriveIndex: true },
    custom: { createAccounts: true },
  };

  constructor(
    private readonly inner: QrKeyring,
    readonly entropySource: string,
  ) {}

  getFirstPage(): Promise<QrPageEntry[]> {
    return this.inner.getFirstPage();
  }

  getNextPage(): Promise<QrPageEntry[]> {
    return this.inner.getNextPage();
  }

  getPreviousPage(): Promise<QrPageEntry[]> {
    return this.inner.getPreviousPage();
  }

  getName(): string {
    return this.inner.getName();
  }

  getMode(): QrDeviceMode {
    return this.inner.getMode();
  }

  forgetDevice(): void {
    this.inner.forgetDevice();
  }

  async getAccounts(): Promise<KeyringAccount[]> {
    return (await this.inner.getAccounts()).map((address) => this.#toAccount(address));
  }

  /**
   * An index that is already present gives the existing account. Without a paired device, the call
   * waits for a pairing scan.
   */
  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    return [this.#toAccount(await this.inner.addAccountAt(this.#readIndex(options)))];
  }

  async deleteAccount(id: string): Promise<void> {
    this.inner.removeAccount(await getAddressOfAccount(this.inner, id));
  }

  submitRequest(request: KeyringRequest): Promise<Json> {
    return answerSigningRequest(this.inner, METHODS, request);
  }

  /**
   * The mode decides which option counts: `account` devices take a custom `addressIndex`, and `hd`
   * devices a `groupIndex`. Other combinations throw.
   */
  #readIndex(options: CreateAccountOptions): number {
    const isOfAccounts = this.getMode() === 'account';
    // A value that is not a number becomes NaN, which matches no key, so `deriveAccount` throws.
    if (isOfAccounts && options.type === AccountCreationType.Custom) return Number(options.addressIndex);
    if (!isOfAccounts && options.type === AccountCreationType.Bip44DeriveIndex) return options.groupIndex;
    throw new KeyringControllerError(`The keyring does not create accounts by ${options.type}`, 'unsupported-method');
  }

  #toAccount(address: string): KeyringAccount {
    const { index: groupIndex, path } = this.inner.getAccount(address);
    const { entropySource: id } = this;
    // The stored path has no root, so a path such as `44'/60'/0'/0/3` becomes `m/44'/60'/0'/0/3`.
    const entropy = { type: KeyringAccountEntropyTypeOption.Mnemonic, id, groupIndex, derivationPath: `m/${path}` };
    return {
      id: getUUIDFromAddressOfNormalAccount(address),
      type: EthAccountType.Eoa,
      address,
      scopes: [...this.capabilities.scopes],
      options: { entropy },
      methods: [...METHODS],
    };
  }
}
