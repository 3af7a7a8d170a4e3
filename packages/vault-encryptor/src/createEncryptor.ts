/*
 * Turns JSON data into a vault string and back, with a PBKDF2 key from the password and
 * AES-256-GCM. Encrypting with a password draws a new salt, derives the key, encrypts, and writes
 * the record with its salt and a checksum. Decrypting parses the vault first, because its salt and
 * iteration count are needed to derive the same key again. The variants that take a key skip the
 * derivation. Decryption does not compare the checksum: isWholeVault, matchesChecksum and mayOpen
 * do that separately, to tell damage from a wrong password.
 */
import { sha256 } from '@noble/hashes/sha2';
import { base64 } from '@scure/base';
import { EncryptorError, EncryptorErrorMessage, parseJson } from './errors';
import type {
  DerivationOptions,
  EncryptedRecord,
  EncryptedVault,
  EncryptionKey,
  Encryptor,
  EncryptorCrypto,
} from './types';

const SCHEME = 'pbkdf2-sha256-aes-256-gcm';
const KEY_BYTES = 32;
const SALT_BYTES = 32;
const IV_BYTES = 12;

export type EncryptorOptions = { crypto: EncryptorCrypto; derivationOptions: DerivationOptions };

export function createEncryptor({ crypto, derivationOptions: ownOptions }: EncryptorOptions): Encryptor {
  async function encryptWithDetail(password: string, data: unknown) {
    const salt = generateSalt();
    const key = await keyFromPassword(password, salt, true);
    // The salt is merged in before stringifyVault runs, so the checksum covers it. encryptWithKey
    // cannot add it, since an EncryptionKey carries no salt.
    const vault = stringifyVault({ ...(await encryptWithKey(key, data)), salt });
    return { vault, exportedKeyString: await exportKey(key) };
  }

  async function decryptWithDetail(password: string, text: string) {
    const { salt, keyMetadata, ...record } = parseVault(text);
    // The vault's own options win over this encryptor's: a vault written with 5 iterations still
    // opens when ownOptions says 9. The key is exportable because exportKey below would throw
    // otherwise.
    const key = await keyFromPassword(password, salt, true, keyMetadata);
    const vault = await decryptWithKey(key, { ...record, keyMetadata });
    return { vault, exportedKeyString: await exportKey(key), salt };
  }

  async function encryptWithKey(key: EncryptionKey, data: unknown): Promise<EncryptedRecord> {
    // Each call needs a new IV, as one key may encrypt many records and AES-GCM loses its
    // protection when an IV repeats under the same key.
    const iv = crypto.randomBytes(IV_BYTES);
    const plain = new TextEncoder().encode(JSON.stringify(data));
    const cipher = await crypto.encryptAesGcm({ key: key.bytes, iv, data: plain });
    plain.fill(0);
    return {
      cipher: base64.encode(cipher),
      iv: base64.encode(iv),
      lib: SCHEME,
      keyMetadata: key.derivationOptions,
    };
  }

  async function decryptWithKey(key: EncryptionKey, { cipher, iv }: EncryptedRecord): Promise<unknown> {
    const plain = await crypto
      .decryptAesGcm({ key: key.bytes, iv: decodeBase64(iv), data: decodeBase64(cipher) })
      .catch((error: unknown) => {
        // Only an error with this name becomes a wrong password; other failures of the platform
        // pass through unchanged. Bad base64 does not get here, since decodeBase64 throws while
        // the arguments are built.
        if (!(error instanceof Error) || error.name !== 'DecryptionError') throw error;
        throw new EncryptorError(EncryptorErrorMessage.WrongPassword, 'wrong-password');
      });
    const text = new TextDecoder().decode(plain);
    // Overwrites the decrypted bytes, which has to wait until the text has been decoded from them.
    plain.fill(0);
    return parseJson(text);
  }

  async function keyFromPassword(
    password: string,
    salt: string,
    isExportable = false,
    derivationOptions = ownOptions,
  ): Promise<EncryptionKey> {
    const bytes = await crypto.deriveKeyPbkdf2({
      password,
      salt: decodeBase64(salt),
      iterations: derivationOptions.params.iterations,
      hash: 'SHA-256',
      lengthBytes: KEY_BYTES,
    });
    return { bytes, isExportable, derivationOptions };
  }

  async function exportKey({ bytes, isExportable, derivationOptions }: EncryptionKey): Promise<string> {
    if (!isExportable) throw new EncryptorError('This key may not be exported', 'invalid-key');
    return JSON.stringify({ key: base64.encode(bytes), keyMetadata: derivationOptions });
  }

  async function importKey(exportedKeyString: string): Promise<EncryptionKey> {
    const { key, keyMetadata } = (parseJson(exportedKeyString) ?? {}) as { key?: unknown; keyMetadata?: unknown };
    const bytes = typeof key === 'string' ? decodeBase64(key) : undefined;
    // A missing key leaves bytes undefined, so its length differs from 32 too, and one comparison
    // refuses absent, short and long keys.
    if (bytes?.length !== KEY_BYTES || !isDerivationOptions(keyMetadata)) {
      throw new EncryptorError('This is no exported key', 'invalid-key');
    }
    return { bytes, isExportable: true, derivationOptions: keyMetadata };
  }

  function generateSalt(): string {
    return base64.encode(crypto.randomBytes(SALT_BYTES));
  }

  return {
    encrypt: async (password, data) => (await encryptWithDetail(password, data)).vault,
    encryptWithKey,
    encryptWithDetail,
    decrypt: async (password, vault) => (await decryptWithDetail(password, vault)).vault,
    decryptWithKey,
    decryptWithDetail,
    keyFromPassword,
    // Comparing the iterations is enough, as parseVault has already required PBKDF2. An invalid
    // vault throws here instead of giving false.
    isVaultUpdated: (vault) => parseVault(vault).keyMetadata.params.iterations === ownOptions.params.iterations,
    importKey,
    exportKey,
    generateSalt,
  };
}

/** Parses a vault string. Throws when it is not a vault of this scheme. */
export function parseVault(text: string): EncryptedVault {
  const vault = parseJson(text) as Partial<EncryptedVault> | null;
  const { cipher, salt, iv, lib, keyMetadata } = vault ?? {};
  const isWhole = [cipher, salt, iv].every((member) => typeof member === 'string' && member !== '');
  if (!isWhole || lib !== SCHEME || !isDerivationOptions(keyMetadata)) {
    throw new EncryptorError(EncryptorErrorMessage.InvalidVault, 'invalid-vault');
  }
  return vault as EncryptedVault;
}

/** Writes a vault with a checksum. Without it, a key would open a vault whose damaged salt refuses the password. */
export function stringifyVault(vault: EncryptedVault): string {
  return JSON.stringify({ ...vault, checksum: getChecksum(vault) });
}

/** Whether no letter of a vault is damaged. One that was written without a checksum only has to have the form. */
export function isWholeVault(text: string): boolean {
  try {
    const vault = parseVault(text);
    return vault.checksum === undefined || vault.checksum === getChecksum(vault);
  } catch {
    return false;
  }
}

/** Whether it is certain that no letter of a vault is damaged. It is not for one that was written without a checksum. */
export function matchesChecksum(text: string): boolean {
  return isWholeVault(text) && parseVault(text).checksum !== undefined;
}

/** Whether a password may still open a vault. Without a checksum, damage looks like a wrong password. */
export function mayOpen(text: string): boolean {
  try {
    const { checksum: stored, ...vault } = parseVault(text);
    if (stored === undefined) return true;
    // Damage elsewhere changes nearly every letter of the checksum. If most of them are right, only it is damaged.
    const checksum = getChecksum(vault);
    // The checksum is base64 of 32 bytes, so 44 letters, and more than 22 must agree. One damaged
    // letter leaves 43 matches and gives true. A damaged cipher leaves about two, the fixed "=" at
    // the end and a chance hit, and gives false.
    return [...checksum].filter((letter, place) => letter === stored[place]).length > checksum.length / 2;
  } catch {
    return false;
  }
}

function getChecksum({ cipher, salt, iv, lib, keyMetadata }: EncryptedVault): string {
  // The array fixes the order of these five members, so a vault whose JSON lists them differently
  // gets the same checksum. Another order here would make stored checksums fail.
  return base64.encode(sha256(JSON.stringify([cipher, salt, iv, lib, keyMetadata])));
}

function isDerivationOptions(value: unknown): value is DerivationOptions {
  const { algorithm, params } = (value ?? {}) as Partial<DerivationOptions>;
  // isSafeInteger does not convert, so "5", 1.5 and a missing count are refused; zero and negative
  // counts fail the second test.
  return algorithm === 'PBKDF2' && Number.isSafeInteger(params?.iterations) && Number(params?.iterations) > 0;
}

function decodeBase64(text: string): Uint8Array {
  try {
    return base64.decode(text);
  } catch {
    throw new EncryptorError(EncryptorErrorMessage.InvalidVault, 'invalid-vault');
  }
}
