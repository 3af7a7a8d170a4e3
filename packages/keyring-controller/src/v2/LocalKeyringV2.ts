/*
 * Presents an address-based keyring as one with account records, ids and requests. Records are
 * built anew from the inner keyring's addresses on each call, and `getAddressOfAccount` turns an
 * id back into an address. Subclasses supply the type, the capabilities, account creation and the
 * `options` of a record.
 */
import {
  EthAccountType,
  EthMethod,
  EthScope,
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
} from '../types';
import { getUUIDFromAddressOfNormalAccount } from './normalAccountId';
import { answerSigningRequest, getAddressOfAccount } from './signing';

/**
 * Serves both as the `methods` of each record and as the list that `answerSigningRequest` accepts.
 * A new entry also needs a case there, or requests for it end in `unsupported-method`.
 */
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
    const address = await getAddressOfAccount(this.inner, id);
    await (this.inner as { removeAccount?(address: string): void }).removeAccount?.(address);
  }

  async exportAccount(id: string) {
    const privateKey = await this.inner.exportAccount(await getAddressOfAccount(this.inner, id));
    return { type: 'private-key' as const, privateKey, encoding: PrivateKeyEncoding.Hexadecimal };
  }

  submitRequest(request: KeyringRequest): Promise<Json> {
    return answerSigningRequest(this.inner, METHODS, request);
  }

  /**
   * The id depends only on the address, so repeated calls give the same one. `METHODS` is copied
   * so that a change to one record does not alter the shared list.
   */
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
}

/**
 * The return type `never` lets a creation method return this call whatever its own type. In an
 * `async` method the throw reaches the caller as a rejected promise.
 */
export function refuseCreation({ type }: CreateAccountOptions): never {
  throw new KeyringControllerError(`The keyring does not create accounts by ${type}`, 'unsupported-method');
}
