import type { PerpsOrder, PerpsOrderFill } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import {
  mergeOrderFills,
  removeDuplicates,
  sumFilledSizes,
  transformDepositRequestsToTransactions,
  transformFillsToTransactions,
  transformFundingToTransactions,
  transformOrdersToTransactions,
  transformUserHistoryToTransactions,
  transformWalletPerpsDepositsToTransactions,
  transformWithdrawalRequestsToTransactions,
  walletPerpsWithdrawalsToRequests,
} from './transforms';

const fill = (changes: Partial<PerpsOrderFill> = {}): PerpsOrderFill => ({
  orderId: '1',
  symbol: 'ETH',
  side: 'buy',
  size: '1',
  price: '100',
  pnl: '0',
  direction: 'Open Long',
  fee: '0.05',
  feeToken: 'USDC',
  timestamp: 10,
  ...changes,
});
const money = { id: '7', timestamp: 5, amount: '5', asset: 'USDC', accountAddress: '0x1', success: true } as const;

it.each([
  [{ amountUsd: '-0.0123', rate: '0.0001' }, 'Paid funding fee', '-$0.0123', '0.01%'],
  [{ amountUsd: '0' }, 'Paid funding fee', '-$0', '0%'],
  [{ amountUsd: '0.5', rate: '0' }, 'Received funding fee', '+$0.5', '0%'],
])('formats the funding payment %o', (payment, title, fee, rate) => {
  const [row] = transformFundingToTransactions([{ symbol: 'xyz:TSLA', timestamp: 3, ...payment } as never]);
  expect(row).toMatchObject({ id: 'funding-3-xyz:TSLA', title, subtitle: 'TSLA', fundingAmount: { fee, rate } });
});

it('formats deposits and withdrawals of each source, with exactly rounded cents', () => {
  const history = { ...money, id: 'history-0xa', txHash: '0xa', details: { source: '' }, status: 'completed' } as const;
  const rows = [
    ...transformUserHistoryToTransactions([
      { ...history, type: 'withdrawal' },
      { ...history, type: 'deposit', amount: '1.005' },
      { ...history, type: 'deposit', status: 'pending' },
    ]),
    ...transformWithdrawalRequestsToTransactions([{ ...money, status: 'bridging' }]),
    ...transformDepositRequestsToTransactions([{ ...money, amount: '0.00', status: 'completed' }]),
    ...transformWalletPerpsDepositsToTransactions([
      { id: '9', status: 'submitted', time: 1, txParams: { from: '0x1' } },
    ]),
    ...transformWithdrawalRequestsToTransactions(
      walletPerpsWithdrawalsToRequests([{ id: '8', status: 'failed', time: 1, txParams: { from: '0x1' } }]),
    ),
  ];
  const shown = rows.map(({ id, title, subtitle, depositWithdrawal }) =>
    [id, title, subtitle, depositWithdrawal?.amount, depositWithdrawal?.amountNumber].join(' | '),
  );
  expect(shown).toEqual([
    'withdrawal-history-0xa | Withdrew 5 USDC | Completed | -$5.00 | 5',
    'deposit-history-0xa | Added 1.005 USDC | Completed | +$1.01 | 1.005',
    '7 | Withdrew 5 USDC | On its way | -$5.00 | -5',
    'deposit-7 | Money added | Completed | +$0.00 | 0',
    'wallet-deposit-9 | Money added | On its way | +$0.00 | 0',
    'wallet-withdrawal-8 | Withdrawal | Failed | -$0.00 | 0',
  ]);
  expect(removeDuplicates([rows[1]!, { ...rows[4]!, depositWithdrawal: rows[1]!.depositWithdrawal! }])).toHaveLength(1);
});

it('keeps equal fills of different trades, and details that only the older record has', () => {
  const base = [fill({ tradeId: 'a', detailedOrderType: 'Stop Market' }), fill({ tradeId: 'b' })];
  const merged = mergeOrderFills(base, [fill({ tradeId: 'a' }), fill({ tradeId: 'c', timestamp: 20 })]);
  expect(merged.map(({ tradeId, detailedOrderType }) => [tradeId, detailedOrderType])).toEqual([
    ['c', undefined],
    ['a', 'Stop Market'],
    ['b', undefined],
  ]);
});

it('merges the fills of one order into one row', () => {
  const close = { orderId: '2', direction: 'Close Long', timestamp: 30 };
  const rows = transformFillsToTransactions([
    fill({ ...close, size: '0.25', price: '110', pnl: '2.5', detailedOrderType: 'Take Profit Limit' }),
    fill({ ...close, size: '0.75', price: '114', pnl: '10.5', detailedOrderType: 'Take Profit Limit' }),
    fill({}),
    fill({ orderId: '3', direction: 'Long > Short' }),
    fill({ orderId: '4', direction: 'Liquidated Long', pnl: '-30' }),
    fill({ orderId: '5', symbol: '@107', direction: 'Buy' }),
  ]);
  expect(rows.map(({ title, subtitle, fill: of }) => [title, subtitle, of?.amount, of?.price])).toEqual([
    ['Take profit', '1 ETH', '+$12.90', '113'],
    ['Opened long', '1 ETH', '-$0.05', '100'],
    ['Turned to short', '1 ETH', '-$0.05', '100'],
    ['Liquidated', '1 ETH', '-$30.05', '100'],
  ]);
});

it("shows an order's status and filled size", () => {
  const order = { orderId: '1', symbol: 'ETH', side: 'sell', orderType: 'limit', size: '2', originalSize: '2' };
  const orders = ['filled', 'canceled', 'reduceOnlyRejected', 'open'].map(
    (status) => ({ ...order, price: '100', status, timestamp: 1 }) as PerpsOrder,
  );
  const rows = transformOrdersToTransactions(orders, sumFilledSizes([fill({ size: '0.1' }), fill({ size: '0.2' })]));
  expect(rows.map(({ order: of }) => [of?.text, of?.statusType, of?.filled])).toEqual([
    ['Filled', 'filled', '0.3'],
    ['Canceled', 'canceled', '0.3'],
    ['Rejected', 'canceled', '0.3'],
    ['', 'pending', '0.3'],
  ]);
});

it('gives a price only to orders with a limit, not the worst price of a market order', () => {
  const order = { orderId: '1', symbol: 'ETH', side: 'sell', size: '1', status: 'filled', price: '97', timestamp: 1 };
  const orders = ['limit', 'market'].map((orderType) => ({ ...order, orderType }) as PerpsOrder);
  expect(transformOrdersToTransactions(orders, new Map()).map(({ order: of }) => of?.price)).toEqual(['97', undefined]);
});
