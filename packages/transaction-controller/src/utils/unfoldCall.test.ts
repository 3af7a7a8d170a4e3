/*
 * Checks `unfoldCall` with calldata encoded by viem for lists that must be readable, and with
 * hand-built words for lists that must be refused. The readable cases compare the complete result,
 * so the order, recipient and value of the inner calls are covered too.
 */
import { encodeFunctionData, type Hex, parseAbi } from 'viem';
import { expect, it } from 'vitest';
import { unfoldCall } from './unfoldCall';

const to = `0x${'22'.repeat(20)}` as const;
/**
 * The lengths matter: four bytes, none, and 40 bytes, which need more than one 32-byte word and
 * padding.
 */
const parts: Hex[] = ['0x12345678', '0x', `0x${'ab'.repeat(40)}`];
const fold = (calls: readonly Hex[]) =>
  encodeFunctionData({ abi: parseAbi(['function multicall(bytes[])']), args: [calls] });

it.each([
  { name: 'alone', data: fold(parts) },
  {
    name: 'with a deadline',
    data: encodeFunctionData({ abi: parseAbi(['function multicall(uint256, bytes[])']), args: [9n, parts] }),
  },
  {
    name: 'with a block',
    data: encodeFunctionData({
      abi: parseAbi(['function multicall(bytes32, bytes[])']),
      args: [`0x${'9'.repeat(64)}`, parts],
    }),
  },
  {
    name: 'of a batch that may go on after a failure',
    data: encodeFunctionData({ abi: parseAbi(['function batch(bytes[], bool)']), args: [parts, false] }),
  },
  { name: 'within another list', data: fold([fold(parts.slice(0, 2)), ...parts.slice(2)]) },
])('reads a list $name', ({ data }) => {
  // Calls to the contract itself keep the outer recipient and the outer value, and nested lists
  // come out flat and in order.
  expect(unfoldCall({ to, data, value: '0x1' })).toEqual(parts.map((part) => ({ to, data: part, value: '0x1' })));
});

it('reads the calls that a vault connector passes on to other contracts', () => {
  const [vault, account] = [`0x${'33'.repeat(20)}`, `0x${'44'.repeat(20)}`] as const;
  const abi = parseAbi([
    'struct Item { address target; address account; uint256 value; bytes data; }',
    'function batch(Item[])',
    'function call(address, address, uint256, bytes)',
  ]);
  const item = { target: vault, account, value: 0n, data: fold(parts.slice(0, 2)) };
  const call = encodeFunctionData({ abi, functionName: 'call', args: [vault, account, 16n, parts[2]!] });
  const data = encodeFunctionData({ abi, functionName: 'batch', args: [[item, { ...item, target: to, data: call }]] });
  // Here each item brings its own value, which replaces the outer 0x1: 0n becomes 0x0 and 16n
  // becomes 0x10. The second item addresses the connector itself, so its `call` is unfolded once
  // more.
  expect(unfoldCall({ to, data, value: '0x1' })).toEqual([
    ...parts.slice(0, 2).map((part) => ({ to: vault, data: part, value: '0x0' })),
    { to: vault, data: parts[2], value: '0x10' },
  ]);
  expect(() => unfoldCall({ to, data: data.slice(0, -200) as Hex })).toThrow('cannot be read');
  expect(() => unfoldCall({ to, data: call.slice(0, -200) as Hex })).toThrow('cannot be read');
});

/**
 * One 32-byte ABI word. Negative numbers wrap around, so -64 becomes 2^256 - 64, an offset that
 * points backwards in a contract's arithmetic.
 */
const word = (value: number | bigint) => BigInt.asUintN(256, BigInt(value)).toString(16).padStart(64, '0');

// In the repeated item, three offsets of 96 skip the three offset words themselves and meet at the
// same 64 bytes. The last case nests six lists, while `unfoldCall` reads four levels and refuses
// the fifth.
it.each([
  { name: 'ends too early', data: fold(parts).slice(0, -100) },
  { name: 'has more items than bytes', data: `0xac9650d8${word(32)}${word(2n ** 200n)}` },
  // A contract finds the list before the beginning of the arguments.
  { name: 'lies before its beginning', data: `0xac9650d8${word(64)}${word(0)}${word(1)}${word(-64)}` },
  {
    name: 'has one item many times',
    data: `0xac9650d8${word(32)}${word(3)}${word(96).repeat(3)}${word(64)}${'00'.repeat(64)}`,
  },
  { name: 'is folded without end', data: [1, 2, 3, 4, 5].reduce((data) => fold([data]), fold([])) },
])('refuses a list that $name', ({ data }) => {
  expect(() => unfoldCall({ to, data: data as Hex })).toThrow(expect.objectContaining({ code: -32602 }));
});
