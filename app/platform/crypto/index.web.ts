import { createCrypto } from './createCrypto';

export * from './types';

export const crypto = createCrypto(globalThis.crypto);
