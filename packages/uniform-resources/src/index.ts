/** Encodes and decodes the multi-part QR codes of hardware wallets. */

export { UniformResourceError } from './errors';
export type { UniformResource } from './types';
export { URDecoder } from './URDecoder';
export { UREncoder } from './UREncoder';
