import type { Hex } from '@nembra/primitives';
import { encodeFunctionData, erc20Abi, maxUint256 } from 'viem';
import { expect, it } from 'vitest';
import { type ActivityItem, withApprovalCall } from './index';

const SPENDER: Hex = '0x2222222222222222222222222222222222222222';
const token = { direction: 'out', symbol: 'TOK', decimals: 6, assetId: 'eip155:1/erc20:0xab' } as const;
const reported = {
  type: 'approveSpendingCap',
  status: 'success',
  data: { from: '0x1', token },
} as unknown as ActivityItem;

it.each([
  [7n, { type: 'approveSpendingCap', data: { to: SPENDER, token: { ...token, amount: '7' } } }],
  [0n, { type: 'revokeSpendingCap', data: { to: SPENDER } }],
  [maxUint256, { type: 'approveSpendingCap', data: { to: SPENDER, token: { isUnlimitedApproval: true } } }],
])('an approval of %d that was made elsewhere names its spender', (amount, expected) => {
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [SPENDER, amount] });
  expect(withApprovalCall(reported, { from: '0x1', to: '0xab', data })).toMatchObject(expected);
});

it('does not change the item of another kind of transaction', () => {
  expect(withApprovalCall(reported, { from: '0x1', to: '0xab', data: '0x12345678' })).toBe(reported);
});
