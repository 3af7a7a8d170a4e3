import { createCrypto, type WebCrypto } from './createCrypto';
import type { Crypto } from './types';

export { type AesGcmInput, type Crypto, DecryptionError, type KeyDerivation, type ScryptDerivation } from './types';

// It brings half of Node's library along, which the first screen should not wait for: loaded when first used.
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
  // Ids are needed before the first screen. Android makes these from the same secure source.
  randomUUID: () => globalThis.expo.uuidv4() as ReturnType<WebCrypto['randomUUID']>,
};

// Libraries that make keys take the global one, and some look for it only once, while they load: the app's entry
// imports this module before any other.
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
