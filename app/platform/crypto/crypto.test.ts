/*
 * Compares `crypto` with published test vectors for SHA-256, PBKDF2, scrypt and AES-GCM, so that
 * results which only agree with themselves do not pass. The converters below turn the vectors'
 * notation into bytes and results back into hex. The AES-GCM tests share one vector, and the
 * failing cases are derived from it by one change each.
 */
import { expect, it } from 'vitest';
import { crypto } from '~/platform/crypto';

const bytes = (hex: string) => Uint8Array.from(Buffer.from(hex, 'hex'));
const hex = (data: Uint8Array) => Buffer.from(data).toString('hex');
const ascii = (text: string) => new TextEncoder().encode(text);

it('hashes the examples of FIPS 180-2', async () => {
  expect(hex(await crypto.sha256(ascii('abc')))).toBe(
    'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad',
  );
});

// Together the cases cover both hashes and both forms of a password, bytes and string. The results
// have 64 bytes, hence 128 hex digits.
it.each([
  {
    vector: 'RFC 7914, section 11',
    input: { password: ascii('Password'), salt: ascii('NaCl'), iterations: 80_000, hash: 'SHA-256', lengthBytes: 64 },
    key: '4ddcd8f60b98be21830cee5ef22701f9641a4418d04c0414aeff08876b34ab56a1d425a1225833549adb841b51c9b3176a272bdebba1d078478f62b397f33c8d',
  },
  {
    vector: 'RFC 6070 with SHA-512',
    input: { password: 'password', salt: ascii('salt'), iterations: 1, hash: 'SHA-512', lengthBytes: 64 },
    key: '867f70cf1ade02cff3752599a3a53dc4af34c7a669815ae5d513554e1c8cf252c02d470a285a0501bad999bfe943c08f050235d7d68b1da55e63f73b60a57fce',
  },
] as const)('derives the key of $vector', async ({ input, key }) => {
  expect(hex(await crypto.deriveKeyPbkdf2(input))).toBe(key);
});

it('derives the key of RFC 7914, section 12', async () => {
  // These values need 128 * 8 * 16,384 bytes of memory, which is 16 MiB.
  const input = { password: ascii('pleaseletmein'), salt: ascii('SodiumChloride'), cost: 16_384, blockSize: 8 };
  expect(hex(await crypto.deriveKeyScrypt({ ...input, lengthBytes: 64 }))).toBe(
    '7023bdcb3afd7348461c06cd81fd38ebfda8fbba904f8e3ea9b543f6545da1f2d5432955613f0fcf62d49705242a9af9e61e85dc0d651e40dfcf017b45575887',
  );
});

// Test case 16 of the GCM specification.
const gcm = {
  key: bytes('feffe9928665731c6d6a8f9467308308feffe9928665731c6d6a8f9467308308'),
  iv: bytes('cafebabefacedbaddecaf888'),
  additionalData: bytes('feedfacedeadbeeffeedfacedeadbeefabaddad2'),
  plain: bytes(
    'd9313225f88406e5a55909c5aff5269a86a7a9531534f7da2e4c303d8a318a721c3c0c95956809532fcf0e2449a6b525b16aedf5aa0de657ba637b39',
  ),
  encrypted: bytes(
    '522dc1f099567d07f47f37a32a84427d643a8cdcbfe5c0c97598a2bd2555d1aa8cb08e48590dbb3da7b08b1056828838c5f61e6393ba7a0abcc9f66276fc6ece0f4e1768cddf8853bb2d551b',
  ),
};

it('encrypts and decrypts the published test vector of GCM', async () => {
  // The plain text has 60 bytes and the encrypted one 76, because the tag of 16 bytes is appended.
  expect(await crypto.encryptAesGcm({ ...gcm, data: gcm.plain })).toEqual(gcm.encrypted);
  expect(await crypto.decryptAesGcm({ ...gcm, data: gcm.encrypted })).toEqual(gcm.plain);
});

// The changed key still has 32 bytes, so it passes the length check and fails in the decryption
// itself. `with(0, 0)` returns a copy whose first byte is 0 instead of 0x52, which leaves the
// shared vector intact. The 10 bytes of the last case are too few to hold even a tag.
it.each([
  { changed: 'key', input: { ...gcm, key: new Uint8Array(32) } },
  { changed: 'additional data', input: { ...gcm, additionalData: undefined } },
  { changed: 'text', input: { ...gcm, encrypted: gcm.encrypted.with(0, 0) } },
  { changed: 'length', input: { ...gcm, encrypted: gcm.encrypted.slice(0, 10) } },
])('does not decrypt with a changed $changed', async ({ input }) => {
  // The message is that of DecryptionError, so a RangeError from the key check would not pass.
  await expect(crypto.decryptAesGcm({ ...input, data: input.encrypted })).rejects.toThrow('cannot be decrypted');
});
