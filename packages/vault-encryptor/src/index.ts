/** Encrypts the vault with the user's password. */

export {
  createEncryptor,
  type EncryptorOptions,
  isWholeVault,
  matchesChecksum,
  mayOpen,
  parseVault,
  stringifyVault,
} from './createEncryptor';
export { EncryptorError, type EncryptorErrorCode, EncryptorErrorMessage, parseJson } from './errors';
export type * from './types';
