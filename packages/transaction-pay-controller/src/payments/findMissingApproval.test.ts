import type { TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import { expect, it } from 'vitest';
import type { TransactionPayControllerMessenger } from '../types';
import { findMissingApproval } from './findMissingApproval';

const from: Hex = `0x${'a1'.repeat(20)}`;
const token: Hex = `0x${'70'.repeat(20)}`;
const provider: Hex = `0x${'b1'.repeat(20)}`;
const approve = (units: bigint) =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [provider, units] });

type Status = TransactionMeta['status'];
type Case = { quoted: string; to: Hex; earlier: Status; steps: { to: Hex; data?: Hex; status: Status }[] };
const approval = { to: token, data: approve(9n), status: 'confirmed' } as const;
const deposit = { to: provider, status: 'submitted' } as const;

it.each<Case & { isMissing: boolean }>([
  { quoted: 'a deposit', to: provider, earlier: 'signed', steps: [approval, deposit], isMissing: true },
  { quoted: 'a deposit', to: provider, earlier: 'signed', steps: [approval], isMissing: true },
  { quoted: 'a deposit', to: provider, earlier: 'failed', steps: [approval], isMissing: false },
  { quoted: 'a plain transfer', to: token, earlier: 'signed', steps: [approval, deposit], isMissing: false },
])('$quoted lacks an approval: $isMissing, after $steps.length steps of a payment that is $earlier', (row) => {
  const submittedTime = Date.now();
  const steps = row.steps.map(({ to, data, status }) => ({
    ...{ batchId: '0x1', chainId: '0x1', paysFor: 'earlier', status, submittedTime },
    txParams: { from, to, data },
  }));
  const transactions = [{ id: 'earlier', status: row.earlier, txParams: { from } }, ...steps];
  const messenger = { call: () => ({ transactions }) } as unknown as TransactionPayControllerMessenger;
  const request = { from, sourceChainId: '0x1', sourceTokenAddress: token };
  const quote = { request, sourceAmount: { raw: '5' } } as never;
  const expected = row.isMissing ? { to: token, data: approve(5n) } : undefined;
  expect(findMissingApproval([{ to: row.to, data: '0x' }], quote, messenger)).toEqual(expected);
});
