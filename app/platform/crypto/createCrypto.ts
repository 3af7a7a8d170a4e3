import { type Crypto, DecryptionError } from './types';

export type WebCrypto = Pick<globalThis.Crypto, 'subtle' | 'getRandomValues' | 'randomUUID'>;

/** The phone's library and the browser speak the same WebCrypto; both do the work in native code. */
export function createCrypto(web: WebCrypto): Omit<Crypto, 'deriveKeyScrypt' | 'prepare'> {
  return {
    randomBytes: (length) => web.getRandomValues(new Uint8Array(length)),
    randomUuid: () => web.randomUUID(),
    sha256: async (data) => new Uint8Array(await web.subtle.digest('SHA-256', bytes(data))),

    async deriveKeyPbkdf2({ password, salt, iterations, hash, lengthBytes }) {
      const raw = typeof password === 'string' ? new TextEncoder().encode(password) : password;
      const key = await web.subtle.importKey('raw', bytes(raw), 'PBKDF2', false, ['deriveBits']);
      const algorithm = { name: 'PBKDF2', salt: bytes(salt), iterations, hash };
      return new Uint8Array(await web.subtle.deriveBits(algorithm, key, lengthBytes * 8));
    },

    async encryptAesGcm(input) {
      const { algorithm, key } = await prepare(input.key, input.iv, input.additionalData, 'encrypt');
      return new Uint8Array(await web.subtle.encrypt(algorithm, key, bytes(input.data)));
    },

    async decryptAesGcm(input) {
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
    if (rawKey.length !== 32) throw new RangeError('An AES-256 key has 32 bytes');
    const key = await web.subtle.importKey('raw', bytes(rawKey), 'AES-GCM', false, [usage]);
    // An additionalData that is there but undefined is refused by some implementations.
    const algorithm = {
      name: 'AES-GCM',
      iv: bytes(iv),
      ...(additionalData && { additionalData: bytes(additionalData) }),
    };
    return { algorithm, key };
  }
}

// The DOM's types want to know that the memory is not shared; no caller here shares any.
function bytes(data: Uint8Array): Uint8Array<ArrayBuffer> {
  return data as Uint8Array<ArrayBuffer>;
}
