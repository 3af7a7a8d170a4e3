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
  /** The cost, a power of two; a derivation takes `128 * blockSize * cost` bytes of memory. */
  cost: number;
  blockSize: number;
  lengthBytes: number;
};

export type AesGcmInput = {
  /** 32 bytes. */
  key: Uint8Array;
  /** Never use one twice with the same key: 12 random bytes for each text. */
  iv: Uint8Array;
  data: Uint8Array;
  /** Not encrypted, but decryption fails if it differs. */
  additionalData?: Uint8Array;
};

export type Crypto = {
  /** Runs the library that does the work. What is asked for first would else wait for that. */
  prepare(): void;
  randomBytes(length: number): Uint8Array;
  randomUuid(): string;
  sha256(data: Uint8Array): Promise<Uint8Array>;
  deriveKeyPbkdf2(input: KeyDerivation): Promise<Uint8Array>;
  /** RFC 7914, with a parallelisation of 1. It does not hold up the thread. */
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
