/*
 * Implements exporting and signing once for keyrings that hold or can derive their private keys. A
 * subclass supplies the key bytes of an address, and each operation here borrows them for a single
 * synchronous call, after which they are overwritten with zeros. Subclasses also share the address
 * lookup at the end, which turns an unknown address into an error.
 */
import { type Hex, isSameHex, type Json } from '@nembra/primitives';
import { bytesToHex } from '@noble/hashes/utils';
import type { TransactionSerializable } from 'viem';
import { KeyringControllerError } from '../errors';
import { signEip7702Authorization, signPersonalMessage, signTransaction, signTypedMessage } from '../signing/sign';
import type { Keyring, SignedTransaction, TypedMessageToSign, TypedMessageVersion } from '../types';

/** A keyring that has its private keys and signs everything itself. */
export abstract class LocalKeyring implements Keyring {
  abstract readonly type: string;

  abstract serialize(): Promise<Json>;
  abstract deserialize(data: unknown): Promise<void>;
  abstract getAccounts(): Promise<string[]>;

  /** A copy of the private key. It is wiped after use. */
  protected abstract copyPrivateKey(address: string): Promise<Uint8Array>;

  exportAccount(address: string): Promise<string> {
    // The result is 64 hexadecimal digits without a 0x prefix. Only the bytes are wiped
    // afterwards, not this string.
    return this.#withPrivateKey(address, bytesToHex);
  }

  signTransaction(address: string, transaction: TransactionSerializable): Promise<SignedTransaction> {
    return this.#withPrivateKey(address, (privateKey) => signTransaction(transaction, privateKey));
  }

  /** Signs with the prefix of personal messages: with a plain hash, a page could get any transaction signed. */
  signMessage(address: string, data: string): Promise<string> {
    return this.signPersonalMessage(address, data);
  }

  signPersonalMessage(address: string, data: string): Promise<string> {
    return this.#withPrivateKey(address, (privateKey) => signPersonalMessage(data, privateKey));
  }

  signTypedData(
    address: string,
    data: TypedMessageToSign['data'],
    { version }: { version: TypedMessageVersion },
  ): Promise<string> {
    return this.#withPrivateKey(address, (privateKey) => signTypedMessage(data, version, privateKey));
  }

  signEip7702Authorization(
    address: string,
    [chainId, contractAddress, nonce]: [chainId: number, contractAddress: Hex, nonce: number],
  ): Promise<string> {
    return this.#withPrivateKey(address, (privateKey) =>
      signEip7702Authorization({ chainId, contractAddress, nonce }, privateKey),
    );
  }

  /**
   * The bytes from copyPrivateKey are zeroed here, so a subclass must return a fresh array:
   * handing out its own stored key would destroy it after the first signature.
   */
  async #withPrivateKey<Result>(address: string, use: (privateKey: Uint8Array) => Result): Promise<Result> {
    const privateKey = await this.copyPrivateKey(address);
    try {
      // The callback must be done with the key when it returns. If it returned a promise, the
      // finally block would zero the key while that work was still pending.
      return use(privateKey);
    } finally {
      privateKey.fill(0);
    }
  }
}

/** Finds the account with an address. */
export function requireByAddress<Account extends { address: string }>(accounts: Account[], address: string): Account {
  // Returns the list's own element, not a copy, because callers remove an account by comparing
  // object identity.
  const found = accounts.find((account) => isSameHex(account.address, address));
  if (!found) throw new KeyringControllerError('The keyring has no account with this address', 'account-not-found');
  return found;
}
