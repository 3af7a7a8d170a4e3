import {
  AccountCreationType,
  type CreateAccountOptions,
  fromTransactionJson,
  getUUIDFromAddressOfNormalAccount,
  type KeyringCapabilities,
  KeyringControllerError,
  type KeyringRequest,
  KeyringType,
  type KeyringV2,
  toSignatureJson,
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

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    return [this.#toAccount(await this.inner.addAccountAt(this.#readIndex(options)))];
  }

  async deleteAccount(id: string): Promise<void> {
    this.inner.removeAccount(await this.#getAddress(id));
  }

  async submitRequest({ account, request: { method, params } }: KeyringRequest): Promise<Json> {
    const address = await this.#getAddress(account);
    const [first, second] = (params ?? []) as [Json, Json];
    switch (method) {
      case EthMethod.SignTransaction:
        return toSignatureJson(await this.inner.signTransaction(address, fromTransactionJson(first)));
      case EthMethod.PersonalSign:
        return this.inner.signPersonalMessage(address, first as string);
      case EthMethod.SignTypedDataV4:
        return this.inner.signTypedData(address, second as Record<string, unknown>, { version: 'V4' });
      default:
        throw new KeyringControllerError(`The keyring does not answer ${method}`, 'unsupported-method');
    }
  }

  #readIndex(options: CreateAccountOptions): number {
    const isOfAccounts = this.getMode() === 'account';
    if (isOfAccounts && options.type === AccountCreationType.Custom) return Number(options.addressIndex);
    if (!isOfAccounts && options.type === AccountCreationType.Bip44DeriveIndex) return options.groupIndex;
    throw new KeyringControllerError(`The keyring does not create accounts by ${options.type}`, 'unsupported-method');
  }

  #toAccount(address: string): KeyringAccount {
    const { index: groupIndex, path } = this.inner.getAccount(address);
    const { entropySource: id } = this;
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

  async #getAddress(id: string): Promise<string> {
    const addresses = await this.inner.getAccounts();
    const address = addresses.find((held) => getUUIDFromAddressOfNormalAccount(held) === id);
    if (!address) throw new KeyringControllerError('The keyring has no account with this id', 'account-not-found');
    return address;
  }
}
