import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { encodeFunctionData, erc20Abi, type Hex, pad, parseAbi, toHex } from 'viem';
import { expect, it } from 'vitest';
import { ActivityReader } from '../ActivityReader';
import { tokenTransferLogTopicHash as TRANSFER } from '../constants';
import { buildTransactionGroup } from './groups';
import { mapLocalTransaction } from './mapLocalTransaction';
import { TransactionGroupIndex } from './TransactionGroupIndex';

const ME = `0x${'11'.repeat(20)}` as const;
const PUSD = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';
const pay = (amount: bigint): Hex =>
  encodeFunctionData({ abi: erc20Abi, functionName: 'transfer', args: [`0x${'22'.repeat(20)}`, amount] });

const paid = { to: PUSD, data: pay(20_000_000n) } as const;

it.each([
  ['a deposit', { type: TransactionType.predictDeposit, txParams: paid }, 'predictionsAddFunds', 'out'],
  ['a withdrawal', { type: TransactionType.perpsWithdraw, txParams: paid }, 'perpsWithdrawFunds', 'in'],
  [
    'a withdrawal whose call names no transfer',
    {
      type: TransactionType.predictWithdraw,
      txParams: { to: ME, data: '0x6a761202' },
      transferInformation: { contractAddress: PUSD, amount: '20000000' },
    },
    'predictionsWithdrawFunds',
    'in',
  ],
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
      txReceipt: {
        logs: [15_000_000n, 5_000_000n].map((amount) => ({
          address: PUSD,
          topics: [TRANSFER, pad(PUSD), pad(ME)],
          data: toHex(amount),
        })),
      },
    },
    'claimKusdBonus',
    'in',
  ],
])('names %s after its feature, with the moved amount', (_case, { txParams, ...record }, type, direction) => {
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

it('shows transfers of the money account only in the accounts that pay or receive', () => {
  const money = `0x${'55'.repeat(20)}` as const;
  const BUYER = `0x${'77'.repeat(20)}` as const;
  const deposit = encodeFunctionData({
    abi: parseAbi(['function deposit(address token, uint256 amount, uint256 leastShares)']),
    args: [PUSD, 20_000_000n, 1n],
  });
  const record = (id: string, changes: object, from: string = money) =>
    ({
      id,
      chainId: '0x89',
      status: 'confirmed',
      time: Number(id),
      txParams: { from, to: money },
      ...changes,
    }) as never;
  const calls = (data: Hex, type: string, ...others: object[]) => ({
    type: 'batch',
    hash: pad(data.slice(0, 10) as Hex, { size: 32 }),
    nestedTransactions: [{ to: `0x${'66'.repeat(20)}`, data, type }, ...others],
  });
  const local = new TransactionGroupIndex().update([
    record('1', calls(deposit, 'moneyAccountDeposit')),
    record('2', { paysFor: '1', chainId: '0x1' }, ME),
    record('4', { ...calls(deposit, 'moneyAccountDeposit'), hash: '0x4', nembraPay: { fiat: { account: BUYER } } }),
    record('3', calls('0x16762eed', 'moneyAccountWithdraw', { to: PUSD, data: pay(7_000_000n) })),
  ]);
  const read = (address: string) =>
    new ActivityReader({
      address,
      getNativeAssetSymbol: () => 'POL',
      getTokenMetadata: () => undefined,
      isVouchedFor: () => true,
    }).read({ local, api: [] }, { limit: 9 }).items;
  const token = (direction: string, amount: string) => ({ direction, amount, decimals: 6, symbol: 'pUSD' });
  expect(read(ME)).toMatchObject([{ type: 'moneyAddFunds', data: { token: token('out', '20000000') } }]);
  expect(read(BUYER)).toMatchObject([{ type: 'moneyAddFunds', hash: '0x4' }]);
  expect(read(`0x${'22'.repeat(20)}`)).toMatchObject([
    { type: 'moneyWithdrawFunds', data: { token: token('in', '7000000') } },
  ]);
});
