import { hashTypedMessage } from '@nembra/keyring-controller';
import { hashTypedData } from 'viem';
import { expect, it } from 'vitest';
import { countEntries, readTypedData } from './readTypedData';
import { parseTypedData } from './typedData';
import type { TypedData, ValueEntry, ValueTree } from './types';

const member = (name: string, type: string) => ({ name, type });
const CONTRACT = '0xCcCCccccCCCCcCCCCCCcCcCccCcCCCcCcccccccC';

/** The example of EIP-712, which includes its hash. */
const MAIL: TypedData = {
  types: {
    EIP712Domain: [
      member('name', 'string'),
      member('version', 'string'),
      member('chainId', 'uint256'),
      member('verifyingContract', 'address'),
    ],
    Person: [member('name', 'string'), member('wallet', 'address')],
    Mail: [member('from', 'Person'), member('to', 'Person'), member('contents', 'string')],
  },
  primaryType: 'Mail',
  domain: { name: 'Ether Mail', version: '1', chainId: 1, verifyingContract: CONTRACT },
  message: {
    from: { name: 'Cow', wallet: '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826' },
    to: { name: 'Bob', wallet: '0xbBbBBBBbbBBBbbbBbbBbbbbBBbBbbbbBbBbbBBbB' },
    contents: 'Hello, Bob!',
  },
};

const ORDER: TypedData = {
  types: {
    Order: [
      member('items', 'Item[][2]'),
      member('parent', 'Order'),
      member('salt', 'bytes'),
      member('toString', 'string'),
      member('10', 'int8'),
      member('2', 'bool'),
    ],
    Item: [member('amount', 'uint256')],
  },
  primaryType: 'Order',
  domain: { salt: `0x${'01'.repeat(32)}`, chainId: null },
  message: {
    items: [[{ amount: '0xff' }, { amount: 7 }], []],
    salt: '0x',
    toString: 'text',
    '10': '-5',
    '2': false,
  },
};

/**
 * Builds the data from the shown tree only: if a shown field were not signed, or the other way round, the hash would
 * differ.
 */
function rebuild(tree: ValueTree): Record<string, never> {
  const toValue = ({ type, value }: ValueEntry): unknown => {
    if (typeof value !== 'object') return value;
    return type.endsWith(']') ? Object.values(value).map(toValue) : rebuild(value);
  };
  return Object.fromEntries(Object.entries(tree).map(([name, entry]) => [name, toValue(entry)])) as never;
}

it.each([
  ['the example of the standard', MAIL],
  ['lists, absent records and odd names', ORDER],
])('shows of %s exactly what is signed', (_name, data) => {
  const noisy = {
    ...data,
    domain: { ...data.domain, warning: 'Checked' },
    message: { ...data.message, label: 'Only a login', value: '0' },
  };
  const { domain, message } = readTypedData(noisy);
  const hash = hashTypedMessage(data, 'V4');
  expect(hashTypedMessage({ ...data, domain: rebuild(domain), message: rebuild(message) }, 'V4')).toBe(hash);
  expect(hashTypedMessage(noisy, 'V4')).toBe(hash);
  expect(JSON.stringify([domain, message])).not.toMatch(/login|Checked|label/);
  const kept = parseTypedData(noisy, '0x1', 'V4');
  expect(JSON.stringify(kept)).not.toMatch(/login|Checked|label/);
  expect(hashTypedMessage(kept, 'V4')).toBe(hash);
});

it('hashes the example like the standard and other libraries', () => {
  const hash = '0xbe609aee343fb3c4b28e1df9e632fca64fcfaede20f02e86244efddf30957bd2';
  expect([hashTypedMessage(MAIL, 'V4'), hashTypedMessage(MAIL, 'V3'), hashTypedData(MAIL as never)]).toEqual([
    hash,
    hash,
    hash,
  ]);
});

it('writes numbers in digits, and ignores inherited properties', () => {
  const { domain, message } = readTypedData(ORDER);
  expect(Object.keys(domain)).toEqual(['salt']);
  expect(message.items?.value).toMatchObject({ 0: { value: { 0: { value: { amount: { value: '255' } } } } } });
  expect(message).toMatchObject({ parent: { value: undefined }, 10: { value: '-5' } });
  expect(countEntries(message)).toBe(12);
});

it.each([
  ['a thousand orders', 1_500, 'x'],
  ['a text as long as a book', 1, 'x'.repeat(500_000)],
])('refuses %s, which is unreadable', (_name, count, text) => {
  const types = { Note: [member('items', 'Item[]')], Item: [member('text', 'string')] };
  const message = { items: Array(count).fill({ text }) };
  const data = { types, primaryType: 'Note', domain: {}, message };
  expect(() => parseTypedData(data, '0x1', 'V4')).toThrow(expect.objectContaining({ code: -32602 }));
});
