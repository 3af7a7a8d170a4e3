/*
 * Feeds handmade messages and links to the parsers and compares their verdicts. The payload cases
 * vary one valid phrase or key, and the scan cases vary one valid request, so a refusal comes from
 * the changed part. Messages are checked against a fixed time, while scanned codes are checked
 * against the running clock.
 */
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { base64 } from '@scure/base';
import { describe, expect, it } from 'vitest';
import { isQrSyncSessionRequest, parseQrSyncScanPayloadJson, parseQrSyncSyncReadyMessage } from './protocol';

const encode = (text: string) => base64.encode(new TextEncoder().encode(text));
/**
 * A fixed time makes the limit exact: a deadline of NOW + 1 is accepted, one of NOW has expired.
 */
const NOW = 1_800_000_000_000;
const phrase = { type: 'Mnemonic', mnemonic: encode(TEST_MNEMONIC) };
const key = { type: 'PrivateKey', privateKey: encode('01'.repeat(32)), name: 'Old key' };
/**
 * The fields come last, so a case can replace the version or the deadline, also with undefined.
 */
const ready = (data: unknown, fields = {}) => ({
  type: 'sync-ready',
  version: '1.0.0',
  deadline: NOW + 1,
  data,
  ...fields,
});
/**
 * Joins code and message into one text, so a case can look for a part of either.
 */
const check = (message: unknown) => {
  const result = parseQrSyncSyncReadyMessage(message, NOW);
  return result.valid ? 'valid' : `${result.error.code}: ${result.error.message}`;
};

describe('a payload', () => {
  // Three phrases with an account at index 999 need 3 × 1,000 accounts, above the limit of 2,000,
  // although each alone is fine. The phrase after 2,000 spaces would be valid once trimmed, so it
  // shows that the length is checked before decoding.
  it.each([
    { name: 'a phrase without name and groups', message: ready([phrase]), verdict: 'valid' },
    { name: 'a later version', message: ready([phrase], { version: '1.0.1' }), verdict: 'envelope' },
    { name: 'another type', message: ready([phrase], { type: 'sync-offer' }), verdict: 'type "sync-ready".' },
    { name: 'a deadline that is now', message: ready([phrase], { deadline: NOW }), verdict: 'SESSION_EXPIRED' },
    { name: 'no deadline', message: ready([phrase], { deadline: undefined }), verdict: 'deadline' },
    { name: 'no wallets', message: ready([]), verdict: 'at least one' },
    { name: 'no list', message: ready({ length: 1 }), verdict: 'payload is malformed' },
    { name: 'something else among the wallets', message: ready([phrase, null]), verdict: 'malformed import entry' },
    {
      name: 'a phrase without end',
      message: ready([{ ...phrase, mnemonic: encode(' '.repeat(2_000) + TEST_MNEMONIC) }]),
      verdict: 'malformed import entry',
    },
    { name: 'a key without name', message: ready([{ ...key, name: undefined }]), verdict: 'malformed import entry' },
    { name: 'a key that is none', message: ready([{ ...key, privateKey: encode('00'.repeat(32)) }]), verdict: 'entry' },
    {
      name: 'two primary phrases',
      message: ready([1, 2].map(() => ({ ...phrase, isPrimary: true }))),
      verdict: 'one primary',
    },
    { name: 'more keys than anybody has', message: ready(Array(2_001).fill(key)), verdict: 'payload is malformed' },
    {
      name: 'more accounts than a phone can make',
      message: ready(Array(3).fill({ ...phrase, groups: [{ groupIndex: 999, name: 'Last' }] })),
      verdict: 'payload is malformed',
    },
  ])('with $name: $verdict', ({ message, verdict }) => expect(check(message)).toContain(verdict));

  // The accepted range is 0 to 999. The text '0' is refused too, because indices are not converted
  // from text.
  it.each([-1, 1.5, 1_000, '0'])('is refused for an account at index %j', (groupIndex) =>
    expect(check(ready([{ ...phrase, groups: [{ groupIndex, name: 'A' }] }]))).toContain('malformed import entry'),
  );

  it('keeps secrets out of the visible and stored state, and shortens very long names', () => {
    // The phrase is hidden inside a group, where a plain copy of the group would carry it into the
    // stored metadata.
    const groups = [{ groupIndex: 0, name: 'x'.repeat(1_000_000), pinned: false, mnemonic: phrase.mnemonic }];
    const result = parseQrSyncSyncReadyMessage(
      ready([
        { ...phrase, groups },
        { ...key, pinned: false },
      ]),
      NOW,
    );
    expect(result).toMatchObject({
      pendingSecretImports: [
        { index: 0, value: TEST_MNEMONIC, isPrimary: false },
        { index: 1, value: '01'.repeat(32) },
      ],
    });
    // The flag pinned: false stays in the group but is gone from the key, whose metadata holds a
    // flag only if it is true.
    expect(result.valid && result.provisioningMetadata.entries).toEqual([
      {
        index: 0,
        type: 'Mnemonic',
        isPrimary: false,
        groups: [{ groupIndex: 0, name: 'x'.repeat(100), pinned: false }],
      },
      { index: 1, type: 'PrivateKey', name: 'Old key' },
    ]);
  });
});

describe('a scanned code', () => {
  // The key has 33 bytes, the length of a compressed secp256k1 key. The expiry leaves a minute, as
  // this check takes no time as an argument.
  const request = {
    id: '0b6f1d52-8b0f-41ee-9a35-3c6f0a4a6d01',
    publicKeyB64: base64.encode(Uint8Array.from([2, ...Array(32).fill(1)])),
    channel: 'sync:0b6f1d52-8b0f-41ee-9a35-3c6f0a4a6d02',
    mode: 'untrusted',
    expiresAt: Date.now() + 60_000,
  };

  // The empty change proves that the request itself is valid. NaN has the type number and is
  // refused only because no comparison with it is true.
  it.each([
    { change: {}, isRequest: true },
    { change: { mode: 'trusted' }, isRequest: false },
    { change: { expiresAt: 1 }, isRequest: false },
    { change: { expiresAt: Number.NaN }, isRequest: false },
    { change: { publicKeyB64: base64.encode(new Uint8Array(65)) }, isRequest: false },
    { change: { publicKeyB64: 'no base64!' }, isRequest: false },
    { change: { id: 'one' }, isRequest: false },
  ])('with $change is a sync request: $isRequest', ({ change, isRequest }) =>
    expect(isQrSyncSessionRequest({ ...request, ...change })).toBe(isRequest),
  );

  // Each text gets one check further than the one before. The last is valid base64 but not JSON,
  // and the parser's own error is replaced.
  it.each([
    { text: '', message: 'QR sync scan payload must be a non-empty string.' },
    { text: 'https://example.com', message: 'QR sync scan payload is not a valid MWP deeplink.' },
    { text: 'nembra://connect/mwp?q=1', message: 'QR sync deeplink is missing the p parameter.' },
    {
      text: `nembra://connect/mwp?p=${encodeURIComponent(encode('no json'))}`,
      message: 'Invalid session request payload.',
    },
  ])('reports for $text: $message', ({ text, message }) =>
    expect(() => parseQrSyncScanPayloadJson(text)).toThrow(message),
  );
});
