/*
 * Checks the encryptor against the platform's real cryptography. One test decrypts a vault with
 * Node's Web Crypto alone, which pins the stored format; another rewrites a vault with an exported
 * key under different options. The rest change one part of a good vault, or misuse a key, and
 * expect a particular message.
 */
import { webcrypto } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { crypto } from '~/platform/crypto';
import { createEncryptor, type EncryptedVault, EncryptorErrorMessage } from './index';

const options = (iterations: number) => ({ algorithm: 'PBKDF2' as const, params: { iterations } });
const encryptor = createEncryptor({ crypto, derivationOptions: options(5) });
/**
 * The letters outside ASCII take several bytes each in UTF-8, so a mistake in the text encoding
 * would show up in the comparison.
 */
const secret = [{ type: 'HD Key Tree', data: { mnemonic: 'señor 🌱' } }];

const bytes = (base64: string) => Uint8Array.from(Buffer.from(base64, 'base64'));

it('creates a vault that standard algorithms can decrypt with only the text and the password', async () => {
  const vault = JSON.parse(await encryptor.encrypt('correct horse', secret)) as EncryptedVault;
  const password = new TextEncoder().encode('correct horse');
  const material = await webcrypto.subtle.importKey('raw', password, 'PBKDF2', false, ['deriveKey']);
  const { iterations } = vault.keyMetadata.params;
  const key = await webcrypto.subtle.deriveKey(
    { name: 'PBKDF2', salt: bytes(vault.salt), iterations, hash: 'SHA-256' },
    material,
    { name: 'AES-GCM', length: 256 },
    false,
    ['decrypt'],
  );
  // Web Crypto expects the GCM tag at the end of the ciphertext, so this also fixes where the
  // vault keeps it.
  const plain = await webcrypto.subtle.decrypt({ name: 'AES-GCM', iv: bytes(vault.iv) }, key, bytes(vault.cipher));
  expect(JSON.parse(new TextDecoder().decode(plain))).toEqual(secret);
});

it('decrypts a vault that was written again with the stored key, by password and by key, whatever its own options are', async () => {
  const { vault, exportedKeyString } = await encryptor.encryptWithDetail('old', ['first']);
  const later = createEncryptor({ crypto, derivationOptions: options(9) });
  const key = await later.importKey(exportedKeyString);
  const { salt } = JSON.parse(vault) as EncryptedVault;
  // This vault has no checksum, which parseVault accepts. The old salt must go back in, or the
  // password would derive another key.
  const rewritten = JSON.stringify({ ...(await later.encryptWithKey(key, ['second'])), salt });

  const opened = await later.decryptWithDetail('old', rewritten);
  expect(opened).toEqual({ vault: ['second'], exportedKeyString, salt });
  expect(await later.decryptWithKey(key, JSON.parse(rewritten))).toEqual(['second']);
  // The imported key keeps its 5 iterations, and the rewritten record stores them, so the vault
  // matches the encryptor with 5 and not the one with 9.
  expect([encryptor.isVaultUpdated(rewritten), later.isVaultUpdated(rewritten)]).toEqual([true, false]);
});

describe('refuses', () => {
  it.each([
    { what: 'a wrong password', change: {}, password: 'wrong', message: EncryptorErrorMessage.WrongPassword },
    { what: 'another salt', change: { salt: 'AAAA' }, message: EncryptorErrorMessage.WrongPassword },
    { what: 'a missing scheme', change: { lib: undefined }, message: EncryptorErrorMessage.InvalidVault },
    { what: 'missing options', change: { keyMetadata: undefined }, message: EncryptorErrorMessage.InvalidVault },
    { what: 'broken base64', change: { cipher: '*' }, message: EncryptorErrorMessage.InvalidVault },
  ])('$what', async ({ change, password = 'right', message }) => {
    const vault = JSON.parse(await encryptor.encrypt('right', secret));
    // JSON.stringify drops members that are undefined, which is how a change removes one. The
    // checksum no longer fits, but decrypt does not compare it, so the messages come from parsing,
    // decoding or decryption.
    await expect(encryptor.decrypt(password, JSON.stringify({ ...vault, ...change }))).rejects.toThrow(message);
  });

  it('a text that is not JSON, without quoting it', async () => {
    const failure = await encryptor.decrypt('right', 'abandon ability').catch((error: Error) => error.message);
    expect(failure).toBe('JSON Parse error: Unexpected token');
  });

  it('to export a key that is not exportable', async () => {
    const key = await encryptor.keyFromPassword('right', encryptor.generateSalt());
    await expect(encryptor.exportKey(key)).rejects.toThrow('may not be exported');
  });
});
