export { decodeMessage } from './personalMessage';
export * from './SignatureController';
export { isValidSIWEOrigin } from './signIn';
export * from './types';
