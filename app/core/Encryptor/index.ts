import { createEncryptor, type Encryptor } from '@nembra/vault-encryptor';
import { crypto } from '~/platform/crypto';

const ITERATIONS = 600_000;

/**
 * Creates the encryptor of the wallet's vaults, which uses the phone's cryptography. Only tests pass fewer iterations.
 */
export function encryptorFactory(iterations: number = ITERATIONS): Encryptor {
  return createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations } } });
}
