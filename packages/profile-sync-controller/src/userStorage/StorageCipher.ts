import { hmac } from '@noble/hashes/hmac';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import type { StorageCrypto } from './types';

// Never change these values: users could not decrypt their stored data.
const SALT = utf8ToBytes('nembra:user-storage');
const COST = 16_384;
const BLOCK_SIZE = 8;
const KEY_BYTES = 32;
const IV_BYTES = 12;

/** An entry's place in the storage. The back end knows the feature, and a hash of the key. */
type Place = { feature: string; entryKey: string };

/**
 * Encrypts entries for the back end, which can neither read their keys and values nor swap them. It can hide an entry,
 * or give a new phone an older version of it, because nothing there proves which one is the newest.
 */
export class StorageCipher {
  readonly #crypto: StorageCrypto;
  readonly #valueKey: Uint8Array;
  readonly #nameKey: Uint8Array;
  isWiped = false;

  private constructor(crypto: StorageCrypto, keys: Uint8Array) {
    this.#crypto = crypto;
    this.#valueKey = keys.slice(0, KEY_BYTES);
    this.#nameKey = keys.slice(KEY_BYTES);
    keys.fill(0);
  }

  static async create(crypto: StorageCrypto, signature: string): Promise<StorageCipher> {
    const password = utf8ToBytes(signature);
    const derivation = { password, salt: SALT, cost: COST, blockSize: BLOCK_SIZE, lengthBytes: 2 * KEY_BYTES };
    return new StorageCipher(crypto, await crypto.deriveKeyScrypt(derivation));
  }

  toEntryKey(feature: string, key: string): string {
    return bytesToHex(hmac(sha256, this.#nameKey, utf8ToBytes(JSON.stringify([feature, key]))));
  }

  async seal(place: Place, value: string): Promise<string> {
    const iv = this.#crypto.randomBytes(IV_BYTES);
    const data = utf8ToBytes(value);
    const sealed = await this.#crypto.encryptAesGcm({ key: this.#valueKey, iv, data, additionalData: toLabel(place) });
    return base64.encode(concatBytes(iv, sealed));
  }

  /** Throws unless the text was encrypted with this key for exactly this place. */
  async open(place: Place, sealed: string): Promise<string> {
    const bytes = base64.decode(sealed);
    const [iv, data] = [bytes.slice(0, IV_BYTES), bytes.slice(IV_BYTES)];
    const input = { key: this.#valueKey, iv, data, additionalData: toLabel(place) };
    return new TextDecoder().decode(await this.#crypto.decryptAesGcm(input));
  }

  /**
   * Random bytes replace the keys: with a key of zeros, anyone could read an entry that is being encrypted right now.
   */
  wipe(): void {
    this.isWiped = true;
    this.#valueKey.set(this.#crypto.randomBytes(KEY_BYTES));
    this.#nameKey.set(this.#crypto.randomBytes(KEY_BYTES));
  }
}

function toLabel({ feature, entryKey }: Place): Uint8Array {
  return utf8ToBytes(JSON.stringify([1, feature, entryKey]));
}
