import { createCrypto, type WebCrypto } from './createCrypto';
import type { Crypto } from './types';

export { type AesGcmInput, type Crypto, DecryptionError, type KeyDerivation, type ScryptDerivation } from './types';

// Load the library on first use: it is large, and the first screen should not wait for it.
const native = () => require('react-native-quick-crypto') as WebCrypto & { scrypt: Scrypt };

type Scrypt = (
  password: Uint8Array,
  salt: Uint8Array,
  lengthBytes: number,
  options: { N: number; r: number; p: number; maxmem: number },
  done: (error: Error | null, key?: Uint8Array) => void,
) => void;

const web: WebCrypto = {
  get subtle() {
    return native().subtle;
  },
  getRandomValues: (array) => native().getRandomValues(array),
  // Ids are needed before the library is loaded. Android creates them from the same secure random source.
  randomUUID: () => globalThis.expo.uuidv4() as ReturnType<WebCrypto['randomUUID']>,
};

// Set the global `crypto` for libraries that create keys. Some read it only while they load, so the app's entry file
// must import this module first.
Object.assign(globalThis, { crypto: web });

export const crypto: Crypto = {
  ...createCrypto(web),
  prepare: () => void native(),
  deriveKeyScrypt: ({ password, salt, cost, blockSize, lengthBytes }) =>
    new Promise((resolve, reject) => {
      const options = { N: cost, r: blockSize, p: 1, maxmem: 2 * 128 * blockSize * cost };
      native().scrypt(password, salt, lengthBytes, options, (error, key) =>
        key ? resolve(Uint8Array.from(key)) : reject(error ?? new Error('No key could be derived')),
      );
    }),
};
