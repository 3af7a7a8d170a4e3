import { scryptAsync } from '@noble/hashes/scrypt';
import { createCrypto } from './createCrypto';
import type { Crypto } from './types';

export { type AesGcmInput, type Crypto, DecryptionError, type KeyDerivation, type ScryptDerivation } from './types';

export const crypto: Crypto = {
  ...createCrypto(globalThis.crypto),
  // Nothing is left to load: the imports above are evaluated with this module.
  prepare() {},
  deriveKeyScrypt: ({ password, salt, cost, blockSize, lengthBytes }) =>
    scryptAsync(password, salt, { N: cost, r: blockSize, p: 1, dkLen: lengthBytes }),
};
