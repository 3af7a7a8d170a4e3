import { createCrypto, type WebCrypto } from './createCrypto';

export { type AesGcmInput, type Crypto, DecryptionError, type KeyDerivation } from './types';

// It brings half of Node's library along, which the first screen should not wait for: loaded when first used.
const native = () => require('react-native-quick-crypto') as WebCrypto;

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

export const crypto = createCrypto(web);
