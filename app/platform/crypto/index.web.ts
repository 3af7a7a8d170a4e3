import { createCrypto } from './createCrypto';

export { type AesGcmInput, type Crypto, DecryptionError, type KeyDerivation } from './types';

export const crypto = createCrypto(globalThis.crypto);
