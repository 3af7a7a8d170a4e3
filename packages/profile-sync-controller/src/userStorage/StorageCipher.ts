import { hmac } from '@noble/hashes/hmac';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import type { StorageCrypto } from './types';

// What people have stored opens only with exactly these.
const SALT = utf8ToBytes('nembra:user-storage');
const COST = 16_384;
const BLOCK_SIZE = 8;
const KEY_BYTES = 32;
const IV_BYTES = 12;

/** Where an entry lies: the back end knows its feature, and its key as a hash. */
type Place = { feature: string; entryKey: string };

/**
 * Turns entries into what the back end may see: it learns neither their keys nor their values, and cannot swap them. It can
 * hide an entry, and show a new phone an older text of it: nothing there tells which one is the newest.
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

  /** Fails for whatever was not sealed with this key for this very place. */
  async open(place: Place, sealed: string): Promise<string> {
    const bytes = base64.decode(sealed);
    const [iv, data] = [bytes.slice(0, IV_BYTES), bytes.slice(IV_BYTES)];
    const input = { key: this.#valueKey, iv, data, additionalData: toLabel(place) };
    return new TextDecoder().decode(await this.#crypto.decryptAesGcm(input));
  }

  /** Random bytes take the keys' place: under a key of zeros, what is just being sealed could be read by everybody. */
  wipe(): void {
    this.isWiped = true;
    this.#valueKey.set(this.#crypto.randomBytes(KEY_BYTES));
    this.#nameKey.set(this.#crypto.randomBytes(KEY_BYTES));
  }
}

function toLabel({ feature, entryKey }: Place): Uint8Array {
  return utf8ToBytes(JSON.stringify([1, feature, entryKey]));
}
