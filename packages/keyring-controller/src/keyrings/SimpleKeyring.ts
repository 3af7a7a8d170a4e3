/*
 * Keeps a list of separately imported private keys, each stored as hexadecimal text beside its
 * address. Keys enter through one parser that checks them, while accounts restored from storage
 * are taken as they are. For signing, the base class asks for a key by address and gets newly
 * decoded bytes, which it can wipe without touching the list.
 */
import type { Json } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { KeyringControllerError } from '../errors';
import { privateKeyToAddress } from '../signing/sign';
import { KeyringTypes } from '../types';
import { LocalKeyring, requireByAddress } from './LocalKeyring';

type ImportedAccount = { address: string; privateKey: string };

/** Accounts of imported private keys. */
export class SimpleKeyring extends LocalKeyring {
  static readonly type = KeyringTypes.simple;
  readonly type = KeyringTypes.simple;

  #accounts: ImportedAccount[] = [];

  async serialize(): Promise<Json> {
    // The copies include the private keys as readable text, so the result is as secret as the
    // keys.
    return this.#accounts.map((account) => ({ ...account }));
  }

  /** Accepts stored accounts, or private keys for a new keyring. */
  async deserialize(data: unknown): Promise<void> {
    // Replaces the previous accounts; null or undefined data leaves the keyring empty.
    this.#accounts = [];
    for (const item of (data ?? []) as (ImportedAccount | string)[]) {
      if (typeof item === 'string') this.importPrivateKey(item);
      else this.#accounts.push({ ...item });
    }
  }

  async getAccounts(): Promise<string[]> {
    return this.#accounts.map(({ address }) => address);
  }

  /** Adds the account of a private key in hexadecimal. */
  importPrivateKey(privateKey: string): string {
    const bytes = parsePrivateKey(privateKey);
    const address = privateKeyToAddress(bytes);
    // Importing a key twice adds nothing and returns the same address.
    if (!this.#accounts.some((account) => account.address === address)) {
      this.#accounts.push({ address, privateKey: bytesToHex(bytes) });
    }
    // Must come last, since both the address and the stored text are computed from these bytes.
    bytes.fill(0);
    return address;
  }

  removeAccount(address: string): void {
    const removed = requireByAddress(this.#accounts, address);
    this.#accounts = this.#accounts.filter((account) => account !== removed);
  }

  wipe(): void {
    this.#accounts = [];
  }

  protected async copyPrivateKey(address: string): Promise<Uint8Array> {
    return hexToBytes(requireByAddress(this.#accounts, address).privateKey);
  }
}

function parsePrivateKey(text: string): Uint8Array {
  const digits = text.replace(/^0x/i, '');
  // The digits are checked before decoding, so malformed text gets the error below rather than one
  // from the decoder. With or without 0x, 64 digits give 32 bytes; 63 digits are refused.
  const bytes = /^[0-9a-f]{64}$/i.test(digits) ? hexToBytes(digits) : undefined;
  // Zero and numbers not below the curve's order have the right length but are not keys.
  if (!bytes || !secp256k1.utils.isValidPrivateKey(bytes)) {
    throw new KeyringControllerError('This is not a valid private key', 'invalid-private-key');
  }
  return bytes;
}
