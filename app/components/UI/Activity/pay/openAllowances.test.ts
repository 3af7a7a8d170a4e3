import type { Hex } from '@nembra/primitives';
import { readApproval, type TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi } from 'viem';
import { expect, it } from 'vitest';
import { listAllowances } from './openAllowances';

const from = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const service = '0x00000000000000000000000000000000000000c1';
const permit2 = '0x000000000022d473030f116ddee9f6b43ac78ba3';

const approve = (spender: Hex, amount: bigint) => ({
  to: token as Hex,
  data: encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [spender, amount] }),
});
const step = (txParams: object, changes: Partial<TransactionMeta> = {}) =>
  ({ chainId: '0x1', status: 'confirmed', txParams: { from, ...txParams }, ...changes }) as TransactionMeta;

it('lists each allowance of a payment once, also within a batch, with the call that revokes it', () => {
  const batch = step(
    { to: from },
    { nestedTransactions: [approve(service, 50n), { to: service, data: '0x12345678' }] },
  );
  const [given, ...others] = listAllowances([batch, step(approve(service, 7n)), step(approve(permit2, 7n))]);
  expect(given).toMatchObject({ owner: from, spender: service, token });
  expect(readApproval({ to: token, data: given?.revocation })).toMatchObject({ spender: service, value: 0n });
  expect(others).toEqual([]);
  expect(listAllowances([step(approve(service, 0n)), step(approve(service, 7n), { status: 'submitted' })])).toEqual([]);
});
