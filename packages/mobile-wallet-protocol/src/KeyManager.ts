/*
 * Makes session keys and turns text into encrypted base64 and back, while the keys themselves stay
 * raw bytes. What is encrypted with a public key can be read only with the private key of the same
 * pair.
 */
import { base64 } from '@scure/base';
import { decrypt, encrypt, PrivateKey, PublicKey } from 'eciesjs';
import type { KeyManagerLike, KeyPair } from './types';

/** The encryption of sessions: ECIES over secp256k1, in base64. */
export class KeyManager implements KeyManagerLike {
  generateKeyPair(): KeyPair {
    const privateKey = new PrivateKey();
    return { privateKey: privateKey.secret, publicKey: privateKey.publicKey.toBytes(true) };
  }

  /** Throws for an invalid public key. */
  validatePeerKey(publicKey: Uint8Array): void {
    // Each byte needs two digits: 5 must become `05`, or all later digits would shift.
    PublicKey.fromHex(Array.from(publicKey, (byte) => byte.toString(16).padStart(2, '0')).join(''));
  }

  async encrypt(text: string, publicKey: Uint8Array): Promise<string> {
    return base64.encode(encrypt(publicKey, new TextEncoder().encode(text)));
  }

  async decrypt(encryptedB64: string, privateKey: Uint8Array): Promise<string> {
    return new TextDecoder().decode(decrypt(privateKey, base64.decode(encryptedB64)));
  }
}
