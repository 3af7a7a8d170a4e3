import { hashTypedMessage } from '@nembra/keyring-controller';
import { hashTypedData } from 'viem';
import { expect, it } from 'vitest';
import { mayBeHash, toMessageBytes } from './personalMessage';
import { findSignInSites, isValidSIWEOrigin, parseSignInMessage } from './signIn';
import { parseTypedData, parseTypedDataFields } from './typedData';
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
])('a sign-in with %s is malformed, but its site is still found', (_name, text) => {
  const start = performance.now();
  expect([parseSignInMessage(text), findSignInSites(text)]).toEqual([undefined, [BANK]]);
  expect(performance.now() - start).toBeLessThan(2_000);
});

it('finds a second site in the statement, and none in a plain message', () => {
  const text = SIGN_IN.replace('Welcome.', 'other.example wants you to sign in with your Ethereum account:');
  expect(findSignInSites(text).map(({ domain }) => domain)).toEqual(['bank.example', 'other.example']);
  expect(findSignInSites('Sign in to bank.example')).toEqual([]);
});

it.each([
  ['bank.example', 'https://bank.example', true],
  ['BANK.example:443', 'https://bank.example', true],
  ['bank.example:8443', 'https://bank.example:8443', true],
  ['http://bank.example', 'http://bank.example', true],
  ['bank.example', 'bank.example', true],
  ['localhost', 'http://localhost:3000', true],
  ['localhost:4000', 'http://localhost:3000', false],
  ['bank.example', 'http://bank.example', false],
  ['bank.example', 'https://bank.example:8443', false],
  ['bank.example', 'https://a.bank.example', false],
  ['thief.example@bank.example', 'https://thief.example', false],
])('a sign-in at %s belongs to %s: %s', (name, origin, isOwn) => {
  const [siwe] = findSignInSites(SIGN_IN.replace('https://bank.example', name));
  expect(isValidSIWEOrigin({ origin, siwe })).toBe(isOwn);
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
  // A permit with this address would not be recognised as one.
  ['address', `0X${'ab'.repeat(20)}`],
  ['bytes2', 'ab'],
  ['bytes2', '0x010203'],
  ['uint8[2]', [1]],
  ['uint8[]', Array(20_001).fill(1)],
])('refuses for the type %s the value %#, in every version', (type, value) => {
  const refusal = expect.objectContaining({ code: -32602 });
  expect(() => parseTypedData(note(type, value), '0x1', 'V4')).toThrow(refusal);
  expect(() => parseTypedDataFields([{ name: 'value', type, value }])).toThrow(refusal);
});

it.each<[string, unknown, unknown?]>([
  ['string', ''],
  ['bool', false],
  ['int8', '-5', -5n],
  ['uint256[]', ['0xff', 7], [255n, 7n]],
  ['bytes', '0x'],
])('signs for the type %s the value %j', (type, value, exact = value) => {
  expect(hashTypedMessage(note(type, value), 'V4')).toBe(hashTypedData(note(type, exact) as never));
});

const member = (name: string, type = 'string') => ({ name, type });
const many = <Item>(length: number, make: (index: number) => Item) => Array.from({ length }, (_, index) => make(index));

it.each<[string, TypedData['types'], TypedData['message']]>([
  [
    // This is signed as "Note(address to,Item item,uint8 salt)Item(address token,uint8 amount,address owner)", but
    // shows no item.
    'field names that spell another type',
    {
      Note: [
        member('to,Item item', 'address'),
        member('salt)Item(address token', 'uint8'),
        member('amount,address owner', 'uint8'),
      ],
    },
    { 'to,Item item': ADDRESS, 'salt)Item(address token': 1, 'amount,address owner': 1 },
  ],
  ['a type name that spells another type', { Note: [member('a', 'A(bool b)B')], 'A(bool b)B': [] }, { a: {} }],
  ['one value under many fields', { Note: [member('a'), member('a')] }, { a: 'x' }],
  ['a type made of brackets', { Note: [member('a', 'A')], A: [member('b', `${'['.repeat(5_000)}\n`)] }, {}],
  ['types without end', { Note: [member('a', 'A')], A: many(5_000, (index) => member(`field${index}`)) }, {}],
])('refuses typed data with %s', (_name, types, message) => {
  expect(() => parseTypedData({ types, primaryType: 'Note', domain: {}, message }, '0x1', 'V4')).toThrow(
    expect.objectContaining({ code: -32602 }),
  );
});

it('refuses more data than a screen can show', () => {
  expect(() => toMessageBytes('a'.repeat(300_000))).toThrow('too long');
  expect(() => parseTypedData(note('string', 'a'.repeat(3_000_000)), '0x1', 'V4')).toThrow('too long');
  expect(() => parseTypedDataFields(many(300, () => ({ ...member('a'), value: 'x' })))).toThrow();
});

const NOTE = note('string', 'Hello');
const DOMAIN_ALONE = { types: { EIP712Domain: [member('name')] }, primaryType: 'EIP712Domain', domain: { name: 'A' } };
const WORDY = {
  ...NOTE,
  types: { 'Shop:SignIn': [member('Amount (USD)')] },
  primaryType: 'Shop:SignIn',
  message: { 'Amount (USD)': '1' },
};

it.each<[string, object, object?]>([
  ['no domain', { ...NOTE, domain: undefined }],
  ['no message', DOMAIN_ALONE],
  ['empty fields in the domain', { ...NOTE, domain: { chainId: null, salt: null } }, NOTE],
  ['its chain as text', { ...NOTE, domain: { chainId: '0x01' } }, { ...NOTE, domain: { chainId: 1 } }],
  ['names that are no identifiers', WORDY],
])('signs typed data with %s as libraries do', (_name, sent, meant = sent) => {
  expect(hashTypedMessage(parseTypedData(JSON.stringify(sent), '0x1', 'V4'), 'V4')).toBe(hashTypedData(meant as never));
});

it('refuses a token of another chain that is named only in the salt', () => {
  const bridged = { ...NOTE, domain: { name: 'Dollar', salt: `0x${'89'.padStart(64, '0')}` } };
  expect(() => parseTypedData(bridged, '0x1', 'V4')).toThrow('must match the active chainId');
  expect(parseTypedData(bridged, '0x89', 'V4')).toEqual(bridged);
});

it.each([
  [`0x${'f1'.repeat(32)}`, true],
  [`0x${'f1'.repeat(31)}`, false],
  // A hash that an attacker has searched for because it looks like text.
  ["k$8<~R'v}2]Qz*^eW;@n6|T%a=Xf{0#L", true],
  ['Sign in to Harbor. Nonce: 418825', false],
  ['d41d8cd98f00b204e9800998ecf8427e', false],
])('the message %s may be a hash: %s', (message, isHash) => {
  expect(mayBeHash(toMessageBytes(message))).toBe(isHash);
});
