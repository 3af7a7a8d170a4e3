import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, type Hex, pad, toHex } from 'viem';
import { expect, it } from 'vitest';
import { tokenTransferLogTopicHash as TRANSFER } from '../constants';
import { buildTransactionGroup } from './groups';
import { mapLocalTransaction } from './mapLocalTransaction';

const ME = `0x${'11'.repeat(20)}` as const;
const PUSD = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';
const pay = (amount: bigint): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [`0x${'22'.repeat(20)}`, amount] });

const paid = { to: PUSD, data: pay(20_000_000n) } as const;

it.each([
  ['a deposit', { type: TransactionType.predictDeposit, txParams: paid }, 'predictionsAddFunds', 'out'],
  ['a withdrawal', { type: TransactionType.perpsWithdraw, txParams: paid }, 'perpsWithdrawFunds', 'in'],
  [
    'a deposit with what it needs before',
    {
      type: TransactionType.batch,
      txParams: { to: ME, data: '0x1234' },
      nestedTransactions: [
        { to: `0x${'33'.repeat(20)}`, data: '0x5678' },
        { ...paid, type: 'predictDeposit' },
      ],
    },
    'predictionsAddFunds',
    'out',
  ],
  [
    'a bonus',
    {
      type: TransactionType.kusdClaim,
      txParams: { to: `0x${'44'.repeat(20)}`, data: '0x1234' },
      txReceipt: { logs: [{ address: PUSD, topics: [TRANSFER, pad(PUSD), pad(ME)], data: toHex(20_000_000n) }] },
    },
    'claimKusdBonus',
    'in',
  ],
])('tells %s by its area, with the amount that it moves', (_case, { txParams, ...record }, type, direction) => {
  const transaction = {
    id: '1',
    chainId: '0x89',
    status: 'confirmed',
    time: 1,
    txParams: { from: ME, value: '0x0', ...txParams },
    ...record,
  } as unknown as TransactionMeta;
  expect(mapLocalTransaction(buildTransactionGroup([transaction])!)).toMatchObject({
    type,
    status: 'success',
    data: { token: { direction, amount: '20000000', decimals: 6, symbol: 'pUSD' } },
  });
});
