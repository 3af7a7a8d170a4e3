export type KeyDerivation = {
  password: string | Uint8Array;
  salt: Uint8Array;
  iterations: number;
  hash: 'SHA-256' | 'SHA-512';
  lengthBytes: number;
};

export type ScryptDerivation = {
  password: Uint8Array;
  salt: Uint8Array;
  /** A power of two. A derivation needs `128 * blockSize * cost` bytes of memory. */
  cost: number;
  blockSize: number;
  lengthBytes: number;
};

export type AesGcmInput = {
  /** 32 bytes. */
  key: Uint8Array;
  /** 12 random bytes. Never use the same ones twice with one key. */
  iv: Uint8Array;
  data: Uint8Array;
  /** Authenticated but not encrypted: decryption fails if it differs. */
  additionalData?: Uint8Array;
};

export type Crypto = {
  /** Loads the library in advance, so that the first operation does not wait for it. */
  prepare(): void;
  randomBytes(length: number): Uint8Array;
  randomUuid(): string;
  sha256(data: Uint8Array): Promise<Uint8Array>;
  deriveKeyPbkdf2(input: KeyDerivation): Promise<Uint8Array>;
  /** RFC 7914, with a parallelisation of 1. It does not block the thread. */
  deriveKeyScrypt(input: ScryptDerivation): Promise<Uint8Array>;
  /** The result ends with the 16 bytes of the tag. */
  encryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
  /** Throws a DecryptionError when the key is wrong or the data has been changed. */
  decryptAesGcm(input: AesGcmInput): Promise<Uint8Array>;
};

export class DecryptionError extends Error {
  override readonly name = 'DecryptionError';

  constructor() {
    super('The data cannot be decrypted with this key');
  }
}
