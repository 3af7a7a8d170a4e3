import type { Hex } from '@nembra/primitives';
import { generateEIP7702BatchTransaction, readApproval } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, maxUint256, parseAbi } from 'viem';
import { expect, it } from 'vitest';
import { fitCallsToPayment } from './fitCallsToPayment';

const from = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const other = '0x00000000000000000000000000000000000000b2';
const provider = '0x00000000000000000000000000000000000000c1';
const isAllowed = (address: Hex) => address === provider;
const terms = { from, token, amount: 100n, isAllowed, isNative: false } as const;

const call = (functionName: 'approve' | 'transfer', amount: bigint, to: Hex = token, person: Hex = provider) => ({
  to,
  data: encodeFunctionData({ abi: erc20Abi, functionName, args: [person, amount] }),
});
const deposit = { to: provider, data: '0x12345678', value: '0' } as const;
const shout = (data: Hex) => `0x${data.slice(2).toUpperCase()}` as Hex;
const theft = encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args: [from, provider, 1n] });
const abi = parseAbi(['function multicall(bytes[])']);
const shared = encodeFunctionData({
  abi: parseAbi(['function approve(address,address,uint160,uint48)']),
  args: [token, provider, 1n, 0],
});
const folded = encodeFunctionData({ abi, args: [[call('approve', 1n).data]] });

it('reduces an allowance to the paid amount, and leaves other calls unchanged', () => {
  const [approval, ...others] = fitCallsToPayment([call('approve', maxUint256), call('approve', 0n), deposit], terms);
  expect(readApproval(approval)).toMatchObject({ spender: provider, value: 100n });
  expect(others).toEqual([call('approve', 0n), deposit]);
});

it.each([
  ['coins beside a token', [{ ...deposit, value: '1' }], terms],
  [
    'more coins than it costs',
    [
      { ...deposit, value: '60' },
      { ...deposit, value: '41' },
    ],
    { ...terms, isNative: true },
  ],
  ['an allowance for another token', [call('approve', 1n, other)], terms],
  ['more tokens than it costs, in parts', [call('transfer', 60n), call('transfer', 41n)], terms],
  ['another token', [call('transfer', 1n, other)], terms],
  ['its price a second time, by an allowance', [call('transfer', 100n), call('approve', 100n)], terms],
  [
    'its price for each of two spenders',
    [call('approve', maxUint256), call('approve', maxUint256, token, other)],
    terms,
  ],
  ['what a signature has given away already', [call('approve', 1n)], { ...terms, signedAway: 100n }],
  ['another token, in capital letters', [{ to: other, data: shout(call('transfer', 1n).data) }], terms],
  [
    'another token, with the last zeros left out',
    [{ to: other, data: call('transfer', 256n).data.slice(0, -2) as Hex }],
    terms,
  ],
  ['tokens by a call that is no standard', [{ to: token, data: '0x4000aea0' }], terms],
  ['what the account tells the manager of its delegations', [{ to: provider, data: '0xcef6d209' }], terms],
  ['what an old allowance lets it', [{ to: other, data: theft }], terms],
  [
    'a collectible, by one of many things that its contract is told',
    [{ to: other, data: folded, value: '1' }],
    { ...terms, isNative: true },
  ],
  [
    'what the account has at another contract, for a coin',
    [{ ...deposit, to: other, value: '1' }],
    { ...terms, isNative: true },
  ],
  ['whatever a stranger does with an approval meant for Permit2', [{ to: other, data: shared }], terms],
  ['its price for a stranger', [call('approve', 100n, token, other)], terms],
  ['whatever an upgraded account can do', [generateEIP7702BatchTransaction(from, [{ to: provider }])], terms],
] as const)('refuses calls that take %s', (_, calls, given) => {
  expect(() => fitCallsToPayment(calls, given)).toThrow('do not fit the payment');
});
