/*
 * Gives three local keyrings their account-based form on top of `LocalKeyringV2`, which does the
 * listing, deleting, exporting and signing. They differ in how accounts are added: by group index,
 * by importing a private key, or not at all. Each also supplies the `options` that `toAccount`
 * places in the record.
 */
import { mapInTurns } from '@nembra/controller-host';
import { EthScope, type KeyringAccount, KeyringAccountEntropyTypeOption } from '@nembra/primitives';
import { getEvmDerivationPathForIndex } from '../keyrings/derivation';
import type { HdKeyring } from '../keyrings/HdKeyring';
import { MONEY_DERIVATION_PATH, type MoneyKeyring } from '../keyrings/MoneyKeyring';
import type { SimpleKeyring } from '../keyrings/SimpleKeyring';
import {
  AccountCreationType,
  type CreateAccountOptions,
  type KeyringCapabilities,
  KeyringType,
  PrivateKeyEncoding,
} from '../types';
import { LocalKeyringV2, refuseCreation } from './LocalKeyringV2';

const EXPORT_FORMATS = [{ encoding: PrivateKeyEncoding.Hexadecimal }];

/** Creates accounts by group index. An existing account is returned, not created again. */
export class HdKeyringV2 extends LocalKeyringV2<HdKeyring> {
  readonly type = KeyringType.Hd;
  /**
   * The two `bip44` flags stand for the two cases that `createAccounts` accepts, so change them
   * together.
   */
  readonly capabilities: KeyringCapabilities = {
    scopes: [EthScope.Eoa],
    bip44: { deriveIndex: true, deriveIndexRange: true },
    privateKey: { exportFormats: EXPORT_FORMATS },
  };

  constructor(
    inner: HdKeyring,
    readonly entropySource: string,
  ) {
    super(inner);
  }

  /** A copy of the BIP-39 seed. */
  get seed(): Uint8Array {
    return this.inner.seed;
  }

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    switch (options.type) {
      case AccountCreationType.Bip44DeriveIndex:
        return this.#createRange(options.groupIndex, options.groupIndex);
      case AccountCreationType.Bip44DeriveIndexRange:
        return this.#createRange(options.range.from, options.range.to);
      default:
        return refuseCreation(options);
    }
  }

  /**
   * Both ends are included: from 2 to 4 gives length 3 and the indices 2, 3 and 4. If `to` is less
   * than `from`, the list is empty and no account is added.
   */
  #createRange(from: number, to: number): Promise<KeyringAccount[]> {
    const indices = Array.from({ length: to - from + 1 }, (_, offset) => from + offset);
    // The address must be in the inner keyring before `toAccount` runs, because
    // `getAccountOptions` asks for its group index.
    return mapInTurns(indices, (index) => this.toAccount(this.inner.addAccountAt(index)));
  }

  /**
   * The flat fields and `entropy` hold the same source, path and index, so they must stay in
   * agreement.
   */
  protected getAccountOptions(address: string) {
    const groupIndex = this.inner.getGroupIndex(address);
    const derivationPath = getEvmDerivationPathForIndex(groupIndex);
    const { entropySource: id } = this;
    const entropy = { type: KeyringAccountEntropyTypeOption.Mnemonic, id, derivationPath, groupIndex };
    return { entropySource: id, derivationPath, groupIndex, entropy };
  }
}

export class SimpleKeyringV2 extends LocalKeyringV2<SimpleKeyring> {
  readonly type = KeyringType.PrivateKey;
  readonly capabilities: KeyringCapabilities = {
    scopes: [EthScope.Eoa],
    privateKey: { importFormats: EXPORT_FORMATS, exportFormats: EXPORT_FORMATS },
  };

  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    // Both conditions must hold: an import in another encoding is refused like any other kind of
    // creation.
    if (options.type !== AccountCreationType.PrivateKeyImport || options.encoding !== PrivateKeyEncoding.Hexadecimal) {
      return refuseCreation(options);
    }
    return [this.toAccount(this.inner.importPrivateKey(options.privateKey))];
  }

  protected getAccountOptions() {
    return {};
  }
}

export class MoneyKeyringV2 extends LocalKeyringV2<MoneyKeyring> {
  readonly type = KeyringType.Money;
  readonly capabilities: KeyringCapabilities = { scopes: [EthScope.Eoa] };

  get entropySource(): string {
    return this.inner.entropySource;
  }

  /** The keyring's only account is created with it. */
  async createAccounts(options: CreateAccountOptions): Promise<KeyringAccount[]> {
    return refuseCreation(options);
  }

  /**
   * The path is a constant and the group index is fixed at 0, so the address is not needed.
   */
  protected getAccountOptions() {
    const { entropySource: id } = this;
    const derivationPath = MONEY_DERIVATION_PATH;
    const entropy = { type: KeyringAccountEntropyTypeOption.Mnemonic, id, derivationPath, groupIndex: 0 };
    return { entropySource: id, derivationPath, groupIndex: 0, entropy };
  }
}
