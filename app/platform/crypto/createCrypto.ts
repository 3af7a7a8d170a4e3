/*
 * Turns the WebCrypto implementation passed in by the caller into the app's random, hashing, key
 * derivation and AES-GCM functions. Both AES-GCM methods go through the inner `prepare`, which
 * checks and imports the raw key and builds the algorithm object. No key is kept between calls, so
 * each call imports its own.
 */
import { type Crypto, DecryptionError } from './types';

export type WebCrypto = Pick<globalThis.Crypto, 'subtle' | 'getRandomValues' | 'randomUUID'>;

/** Builds on WebCrypto, which both the phone's library and the browser implement in native code. */
export function createCrypto(web: WebCrypto): Omit<Crypto, 'deriveKeyScrypt' | 'prepare'> {
  return {
    randomBytes: (length) => web.getRandomValues(new Uint8Array(length)),
    randomUuid: () => web.randomUUID(),
    sha256: async (data) => new Uint8Array(await web.subtle.digest('SHA-256', bytes(data))),

    async deriveKeyPbkdf2({ password, salt, iterations, hash, lengthBytes }) {
      // A string is encoded as UTF-8, so 'password' and its ASCII bytes derive the same key.
      const raw = typeof password === 'string' ? new TextEncoder().encode(password) : password;
      const key = await web.subtle.importKey('raw', bytes(raw), 'PBKDF2', false, ['deriveBits']);
      const algorithm = { name: 'PBKDF2', salt: bytes(salt), iterations, hash };
      // `deriveBits` counts in bits: 64 bytes are requested as 512.
      return new Uint8Array(await web.subtle.deriveBits(algorithm, key, lengthBytes * 8));
    },

    async encryptAesGcm(input) {
      const { algorithm, key } = await prepare(input.key, input.iv, input.additionalData, 'encrypt');
      return new Uint8Array(await web.subtle.encrypt(algorithm, key, bytes(input.data)));
    },

    async decryptAesGcm(input) {
      // Keep this outside the `try`, so that a key of the wrong length is reported as a RangeError
      // and not as a DecryptionError.
      const { algorithm, key } = await prepare(input.key, input.iv, input.additionalData, 'decrypt');
      try {
        return new Uint8Array(await web.subtle.decrypt(algorithm, key, bytes(input.data)));
      } catch {
        throw new DecryptionError();
      }
    },
  };

  async function prepare(
    rawKey: Uint8Array,
    iv: Uint8Array,
    additionalData: Uint8Array | undefined,
    usage: 'encrypt' | 'decrypt',
  ) {
    // WebCrypto also accepts 16 bytes, and would then use AES-128 without an error.
    if (rawKey.length !== 32) throw new RangeError('An AES-256 key has 32 bytes');
    const key = await web.subtle.importKey('raw', bytes(rawKey), 'AES-GCM', false, [usage]);
    // Some implementations reject a property `additionalData` that is undefined.
    const algorithm = {
      name: 'AES-GCM',
      iv: bytes(iv),
      ...(additionalData && { additionalData: bytes(additionalData) }),
    };
    return { algorithm, key };
  }
}

// The DOM's types require memory that is not shared, which is true for all callers.
function bytes(data: Uint8Array): Uint8Array<ArrayBuffer> {
  // Only the type changes; the bytes are not copied.
  return data as Uint8Array<ArrayBuffer>;
}
