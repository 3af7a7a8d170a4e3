import { hashTypedMessage } from '@nembra/keyring-controller';
import { hashTypedData } from 'viem';
import { expect, it } from 'vitest';
import { findSignInSites, parseSignInMessage } from './signIn';
import { assertSignable } from './typedData';
import type { TypedData } from './types';

const ADDRESS = `0x${'11'.repeat(20)}`;
const SIGN_IN = [
  'https://bank.example wants you to sign in with your Ethereum account:',
  ...[ADDRESS, '', 'Welcome.', ''],
  ...['URI: https://bank.example', 'Version: 1', 'Chain ID: 1', 'Nonce: q7Xd2LmA', 'Issued At: 2026-01-01T09:41:00Z'],
].join('\n');
const BANK = { scheme: 'https', domain: 'bank.example' };

it.each([
  { text: SIGN_IN, fields: { statement: 'Welcome.', chainId: 1, nonce: 'q7Xd2LmA', resources: [] } },
  { text: SIGN_IN.replace('Welcome.', ''), fields: { statement: undefined } },
  { text: SIGN_IN.replace('Welcome.\n', ''), fields: { statement: undefined } },
  {
    text: `${SIGN_IN}\nNot Before: x\nRequest ID: 7\nResources:\n- a\n- b\n`,
    fields: { notBefore: 'x', requestId: '7', resources: ['a', 'b'] },
  },
])('reads the well-formed sign-in %#', ({ text, fields }) => {
  expect(parseSignInMessage(text)).toMatchObject({ ...BANK, address: ADDRESS, ...fields });
});

it.each([
  ['another version', SIGN_IN.replace('Version: 1', 'Version: 1, and I owe you all I have')],
  ['an absurd chain', SIGN_IN.replace('ID: 1', `ID: ${'9'.repeat(30)}`)],
  ['a second statement', SIGN_IN.replace('Welcome.\n', 'Welcome.\nMore.')],
  ['words behind it', `${SIGN_IN}\nAnd more.`],
  ['words among its resources', `${SIGN_IN}\nResources:\n- a\nAnd more.`],
  ['words before it', `Hello\n${SIGN_IN}`],
  ['other line ends', SIGN_IN.replaceAll('\n', '\r\n')],
  ['a disguised sentence', SIGN_IN.replace('wants you', 'Wan\u200bts\t you')],
  ['a quarter of a million blanks', `${SIGN_IN}${' '.repeat(250_000)}\nx`],
])('a sign-in with %s is malformed, and still names its site', (_name, text) => {
  const start = performance.now();
  expect([parseSignInMessage(text), findSignInSites(text)]).toEqual([undefined, [BANK]]);
  expect(performance.now() - start).toBeLessThan(2_000);
});

it('finds a second site in the statement, and none in a plain message', () => {
  const text = SIGN_IN.replace('Welcome.', 'other.example wants you to sign in with your Ethereum account:');
  expect(findSignInSites(text).map(({ domain }) => domain)).toEqual(['bank.example', 'other.example']);
  expect(findSignInSites('Sign in to bank.example')).toEqual([]);
});

const note = (type: string, value: unknown) =>
  ({ types: { Note: [{ name: 'value', type }] }, primaryType: 'Note', domain: {}, message: { value } }) as TypedData;

it.each<[string, unknown]>([
  ['string', { to: 'you' }],
  ['string', 1],
  ['string[]', [['a']]],
  ['bool', 'false'],
  ['uint8', 256],
  ['uint256', '-1'],
  ['uint256', '0b11'],
  ['uint256', 1e21],
  ['address', '0x12'],
  ['bytes2', 'ab'],
  ['bytes2', '0x010203'],
  ['uint8[2]', [1]],
  ['uint8[]', Array(20_001).fill(1)],
])('refuses as %s the value %#, in every version', (type, value) => {
  const refusal = expect.objectContaining({ code: -32602 });
  expect(() => assertSignable(note(type, value), 'V4')).toThrow(refusal);
  expect(() => assertSignable([{ name: 'value', type, value: value as never }], 'V1')).toThrow(refusal);
});

it.each<[string, unknown, unknown?]>([
  ['string', ''],
  ['bool', false],
  ['int8', '-5', -5n],
  ['uint256[]', ['0xff', 7], [255n, 7n]],
  ['bytes', '0x'],
])('signs as %s the value %j', (type, value, exact = value) => {
  expect(hashTypedMessage(note(type, value), 'V4')).toBe(hashTypedData(note(type, exact) as never));
});
