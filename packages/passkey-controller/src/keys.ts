/*
 * Turns a passkey's answer into an AES key and encrypts or decrypts a string with it. The secret
 * from the answer goes through HKDF, and the result serves the two AES-GCM helpers, whose stored
 * form is standard base64.
 */
import { hkdf } from '@noble/hashes/hkdf';
import { sha256 } from '@noble/hashes/sha2';
import { base64, base64urlnopad } from '@scure/base';
import { PasskeyControllerError } from './errors';
import type { AuthenticationResponse, PasskeyCrypto, PasskeyRecord } from './types';

// Stored keys depend on this value: never change it.
const KEY_INFO = 'vornel:passkey:vault-key-wrap:v001';

/**
 * The output is 32 bytes, an AES-256 key. Equal material and salt give the same key again, so it
 * need not be stored.
 */
export function deriveEncryptionKey(keyMaterial: Uint8Array, salt: Uint8Array): Uint8Array {
  return hkdf(sha256, keyMaterial, salt, KEY_INFO, 32);
}

/** Derives the encryption key that only this passkey can produce. */
export function deriveKeyFromAuthenticationResponse(
  { clientExtensionResults, response }: AuthenticationResponse,
  { credential, keyDerivation }: Pick<PasskeyRecord, 'credential' | 'keyDerivation'>,
): Uint8Array {
  // The recorded method alone picks the source; there is no fallback to the other one.
  const material = keyDerivation.method === 'prf' ? clientExtensionResults.prf?.results?.first : response.userHandle;
  if (!material) throw PasskeyControllerError.of('MissingKeyMaterial');
  return deriveEncryptionKey(base64urlnopad.decode(material), base64urlnopad.decode(credential.id));
}

export async function encryptWithKey(
  plaintext: string,
  key: Uint8Array,
  crypto: PasskeyCrypto,
): Promise<PasskeyRecord['encryptedVaultKey']> {
  // GCM must not use an IV twice with one key, so each call draws a new one and returns it with
  // the ciphertext.
  const iv = crypto.randomBytes(12);
  const data = await crypto.encryptAesGcm({ key, iv, data: new TextEncoder().encode(plaintext) });
  return { ciphertext: base64.encode(data), iv: base64.encode(iv) };
}

export async function decryptWithKey(
  { ciphertext, iv }: PasskeyRecord['encryptedVaultKey'],
  key: Uint8Array,
  crypto: PasskeyCrypto,
): Promise<string> {
  const data = await crypto.decryptAesGcm({ key, iv: base64.decode(iv), data: base64.decode(ciphertext) });
  return new TextDecoder().decode(data);
}
