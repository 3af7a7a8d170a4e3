/*
 * Checks that redactText and redactSecrets remove secrets yet leave ordinary text and values
 * readable. Texts are run through the patterns and the phrase search, while records also exercise
 * the rules for property names, bytes and depth. The kept cases matter as much as the removed
 * ones, since they limit how broad the patterns may become.
 */
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { redactSecrets, redactText } from './index';

/**
 * The full key has the 64 hex digits that the key pattern needs. Its slices of 9 to 20 digits are
 * too short for that, so they are removed only because of what surrounds them, such as "password:"
 * or "params".
 */
const PRIVATE_KEY = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const words = 'legal winner thank year wave sausage worth useful legal winner thank yellow'.split(' ');

// The mistyped word leaves five words before it and six after it, so redactText must call itself
// again to remove the second part. Five words joined by "_" have four underscores, one more than
// isName accepts, and therefore still reach the phrase search.
it.each([
  `Invalid phrase: ${TEST_MNEMONIC}`,
  `Invalid word "xyz" in ${words.with(5, 'xyz').join(' ')}`,
  words.map((word, index) => `${index + 1}. ${word}`).join('\n'),
  words.slice(5, 10).join('_'),
  `could not import 0x${PRIVATE_KEY}`,
  `password: ${PRIVATE_KEY.slice(0, 9)}`,
  `401: ${JSON.stringify({ accessToken: PRIVATE_KEY.slice(0, 20) })}`,
  `refresh_token=${PRIVATE_KEY.slice(0, 20)}`,
  JSON.stringify({ password: `a "b", ${PRIVATE_KEY.slice(0, 20)}` }),
  JSON.stringify({ error: JSON.stringify({ error: JSON.stringify({ password: PRIVATE_KEY.slice(0, 20) }) }) }),
  JSON.stringify({ error: JSON.stringify({ method: 'personal_sign', params: [PRIVATE_KEY.slice(0, 20)] }) }),
  `Authorization: Bearer ${PRIVATE_KEY.slice(0, 20)}`,
  `eyJhbGciOiJIUzI1NiJ9.${PRIVATE_KEY.slice(0, 20)}.abc`,
  '5JueWZPkcRmgsAUQhxBUHwPkNZ3J7cyXYEvBbZzRkpVFyXq9LGdHWRJTwkwYtwfL',
  `Invalid request {"method":"personal_sign","params":["${PRIVATE_KEY.slice(0, 12)}", {"a": 1}]}`,
])('removes the secret from a text: %s', (text) => {
  const clean = redactText(text);
  expect(clean).toContain('[redacted]');
  // "legal" is both the first and the ninth word, so both halves of the mistyped phrase are
  // checked.
  expect(clean).not.toMatch(new RegExp(`${words.slice(6, 9).join('|')}|junk|${PRIVATE_KEY.slice(0, 9)}|eyJ|5Jue`));
});

it('keeps the host and the status of a failed request', () => {
  // Neither the apiKey nor the phone number matches a secret pattern: only withoutRequestDetails
  // removes them.
  const failure =
    'Fetching \'https://pay.example/v2/user?apiKey=abc&wallet=0x12\' failed with status \'400\': {"phone":"+1555"}';
  expect(redactText(`Log in: ${failure}`)).toBe(
    "Log in: Fetching 'https://pay.example/v2/user' failed with status '400'",
  );
});

it('removes secrets from records by their names, and phrases and keys that are split into pieces', () => {
  // These are the digits of the private key. They stay only because the property name ends in
  // "hash" and the value is 0x with exactly 64 digits.
  const txHash = `0x${PRIVATE_KEY}`;
  // The three bytes are recognized by their type. The spread ones have become a plain record,
  // which counts as bytes because it has at least 16 entries, all integers from 0 to 255.
  const record = {
    password: 'hunter2',
    has_password: true,
    private_key: ['a'],
    refreshToken: 'abc',
    token_symbol: 'USDC',
    transaction_hash: txHash,
    words,
    byName: Object.fromEntries(words.map((word, index) => [`word${index}`, word])),
    bytes: Uint8Array.of(1, 2, 3),
    parsedBytes: { ...Uint8Array.from({ length: 32 }, (_, index) => index) },
    error: new Error(`Refused: ${TEST_MNEMONIC}`),
    inner: [{ location: 'home', side: 'buy', amount: 1.5, note: undefined, big: 7n }],
  };
  expect(redactSecrets(record)).toEqual({
    password: '[redacted]',
    has_password: true,
    private_key: '[redacted]',
    refreshToken: '[redacted]',
    token_symbol: 'USDC',
    transaction_hash: txHash,
    words: '[redacted]',
    byName: '[redacted]',
    bytes: '[redacted]',
    parsedBytes: '[redacted]',
    error: { name: 'Error', message: 'Refused: [redacted]' },
    inner: [{ location: 'home', side: 'buy', amount: 1.5, big: '7' }],
  });
});

// These come close to the patterns: the address has 40 hex digits instead of 64, and the longest
// unbroken part of the Solana id has 39 characters instead of 48.
it.each([
  'Failed to persist AccountsController state',
  'Engine did not become ready after 5 retries',
  'The address: 0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266 is not imported',
  'Messenger client requested before it was initialized: KeyringController',
  'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501',
])('leaves an ordinary text unchanged: %s', (text) => {
  expect(redactText(text)).toBe(text);
});

// No visited objects are remembered; the depth limit ends the recursion after eight nested copies.
// JSON.stringify would throw if the copy still contained the cycle.
it('stops at circular references', () => {
  const record: { self?: object } = {};
  record.self = record;
  expect(JSON.stringify(redactSecrets(record))).toContain('[…]');
});
