import { createEncryptor, type Encryptor } from '@nembra/vault-encryptor';
import { crypto } from '~/platform/crypto';

const ITERATIONS = 600_000;

/** The encryptor of the wallet's vaults, over the phone's cryptography. Only tests ask for fewer rounds. */
export function encryptorFactory(iterations: number = ITERATIONS): Encryptor {
  return createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations } } });
}
