import { MAX_UINT256 } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { encodeFunctionData, pad, parseAbi, toHex } from 'viem';
import { expect, it } from 'vitest';
import { tokenTransferLogTopicHash } from '../constants';
import { mapLocalTransaction } from './mapLocalTransaction';

const OWNER = '0x00000000000000000000000000000000000face1';
const USDT = '0xdac17f958d2ee523a2206206994597c13d831ec7';
const POOL = '0x178a3036f9a44946e5ecd94538fd50266f4e1799';
const abi = parseAbi([
  'function supply(address, uint256, address, uint16)',
  'function withdraw(address, uint256, address)',
]);

const supply = encodeFunctionData({ abi, functionName: 'supply', args: [USDT, 5_000_000n, OWNER, 0] });
const withdraw = (amount: bigint) => encodeFunctionData({ abi, functionName: 'withdraw', args: [USDT, amount, OWNER] });
const arrival = {
  address: USDT,
  topics: [tokenTransferLogTopicHash, pad(POOL), pad(OWNER)],
  data: pad(toHex(5_000_123n)),
};

it.each([
  { name: 'a deposit', type: 'lendingDeposit', data: supply, side: 'sourceToken', amount: '5000000' },
  { name: 'a withdrawal', type: 'lendingWithdraw', data: withdraw(7n), side: 'destinationToken', amount: '7' },
  {
    name: 'a withdrawal of everything',
    type: 'lendingWithdraw',
    data: withdraw(MAX_UINT256),
    txReceipt: { logs: [arrival] },
    side: 'destinationToken',
    amount: '5000123',
  },
])('reads the token of $name', ({ type, data, txReceipt, side, amount }) => {
  const transaction = {
    id: '1',
    chainId: '0x1',
    status: 'confirmed',
    time: 1,
    type,
    txParams: { from: OWNER, to: POOL, data, value: '0x0', nonce: '0x1' },
    txReceipt,
  } as unknown as TransactionMeta;
  const group = { initialTransaction: transaction, primaryTransaction: transaction, transactions: [transaction] };
  const item = mapLocalTransaction(group as unknown as Parameters<typeof mapLocalTransaction>[0]);
  expect(item.data).toMatchObject({
    [side]: { amount, assetId: `eip155:1/erc20:${USDT}` },
  });
});
