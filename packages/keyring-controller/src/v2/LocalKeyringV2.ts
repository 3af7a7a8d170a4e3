import {
  EthAccountType,
  EthMethod,
  EthScope,
  type Hex,
  type Json,
  type KeyringAccount,
  type KeyringAccountOptions,
} from '@nembra/primitives';
import { KeyringControllerError } from '../errors';
import type { LocalKeyring } from '../keyrings/LocalKeyring';
import {
  type CreateAccountOptions,
  EthKeyringMethod,
  type KeyringCapabilities,
  type KeyringRequest,
  type KeyringType,
  type KeyringV2,
  PrivateKeyEncoding,
  type TypedMessageToSign,
} from '../types';
import { getUUIDFromAddressOfNormalAccount } from './normalAccountId';
import { fromTransactionJson, toSignatureJson } from './transactionJson';

const METHODS = [
  EthMethod.PersonalSign,
  EthMethod.Sign,
  EthMethod.SignTransaction,
  EthMethod.SignTypedDataV1,
  EthMethod.SignTypedDataV3,
  EthMethod.SignTypedDataV4,
  EthKeyringMethod.SignEip7702Authorization,
];

/** The account-based interface of a keyring that signs itself. */
export abstract class LocalKeyringV2<Inner extends LocalKeyring> implements KeyringV2 {
  abstract readonly type: KeyringType;
  abstract readonly capabilities: KeyringCapabilities;

  constructor(protected readonly inner: Inner) {}

  abstract createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]>;

  /** The part of the account record that describes the account's origin. */
  protected abstract getAccountOptions(address: string): KeyringAccountOptions;

  async getAccounts(): Promise<KeyringAccount[]> {
    return (await this.inner.getAccounts()).map((address) => this.toAccount(address));
  }

  async deleteAccount(id: string): Promise<void> {
    const address = await this.#getAddress(id);
    await (this.inner as { removeAccount?(address: string): void }).removeAccount?.(address);
  }

  async exportAccount(id: string) {
    const privateKey = await this.inner.exportAccount(await this.#getAddress(id));
    return { type: 'private-key' as const, privateKey, encoding: PrivateKeyEncoding.Hexadecimal };
  }

  async submitRequest({ account, request: { method, params } }: KeyringRequest): Promise<Json> {
    const address = await this.#getAddress(account);
    const [first, second] = (params ?? []) as [Json, Json];
    switch (method) {
      case EthMethod.SignTransaction:
        return toSignatureJson(await this.inner.signTransaction(address, fromTransactionJson(first)));
      case EthMethod.Sign:
        return this.inner.signMessage(address, second as string);
      case EthMethod.PersonalSign:
        return this.inner.signPersonalMessage(address, first as string);
      case EthMethod.SignTypedDataV1:
      case EthMethod.SignTypedDataV3:
      case EthMethod.SignTypedDataV4: {
        const version = ({ 1: 'V1', 3: 'V3', 4: 'V4' } as const)[method.slice(-1) as '1' | '3' | '4'];
        return this.inner.signTypedData(address, second as TypedMessageToSign['data'], { version });
      }
      case EthKeyringMethod.SignEip7702Authorization:
        return this.inner.signEip7702Authorization(address, second as [number, Hex, number]);
      default:
        throw new KeyringControllerError(`The keyring does not answer ${method}`, 'unsupported-method');
    }
  }

  protected toAccount(address: string): KeyringAccount {
    return {
      id: getUUIDFromAddressOfNormalAccount(address),
      type: EthAccountType.Eoa,
      address,
      scopes: [EthScope.Eoa],
      options: this.getAccountOptions(address),
      methods: [...METHODS],
    };
  }

  async #getAddress(id: string): Promise<string> {
    const address = (await this.inner.getAccounts()).find((held) => getUUIDFromAddressOfNormalAccount(held) === id);
    if (!address) throw new KeyringControllerError('The keyring has no account with this id', 'account-not-found');
    return address;
  }
}

export function refuseCreation({ type }: CreateAccountOptions): never {
  throw new KeyringControllerError(`The keyring does not create accounts by ${type}`, 'unsupported-method');
}
