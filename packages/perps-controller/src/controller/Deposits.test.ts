import type { Hex } from '@nembra/primitives';
import { sampleAccount, setClockAhead } from '@nembra/test-kit';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import type { PerpsOrderParams, PerpsUserHistoryItem } from '../types/records';
import { Deposits } from './Deposits';
import type { PerpsHost } from './host';
import { getDefaultPerpsControllerState, type PerpsDepositRequest } from './state';
import { encodeUsdcTransfer } from './usdcTransfer';

const DAY = 86_400_000;
const { address } = sampleAccount;

/** Starts a deposit whose transaction has the id "payment". `disk` has the requests as they were last written. */
async function startDeposit(order?: PerpsOrderParams) {
  const bridge = { chainId: 'eip155:42161', contractAddress: address, tokenAddress: '0x1' };
  const transactions: Partial<TransactionMeta>[] = [];
  const answers: Record<string, unknown> = {
    'AccountTreeController:getAccountsFromSelectedAccountGroup': [sampleAccount],
    'TransactionController:addTransaction': { transactionMeta: { id: 'payment' }, result: Promise.resolve('0xabc') },
    'TransactionController:getState': { transactions },
    'KeyringController:getState': { isUnlocked: true },
  };
  const state = getDefaultPerpsControllerState();
  const disk: PerpsDepositRequest[] = [];
  const placeOrder = vi.fn(async () => ({ success: true }));
  const host = {
    state,
    update: (change: (draft: typeof state) => void) => change(state),
    flush: async () => void disk.splice(0, disk.length, ...structuredClone(state.depositRequests)),
    clientConfig: { hyperliquid: { bridges: { mainnet: bridge } } },
    messenger: { call: (action: string) => answers[action] },
    infrastructure: { debugLogger: { log: () => {} }, metrics: { trackPerpsEvent: () => {} } },
  };
  const deposits = new Deposits(host as unknown as PerpsHost, {
    getProvider: () => ({ getUserHistory: async () => [] }) as never,
    isReinitializing: () => false,
    placeOrder,
    onSent: () => {},
  });
  await deposits.start({ amount: '10' }, order);
  return { deposits, disk, placeOrder, state, transactions };
}

function credit(deposits: Deposits, timestamp = Date.now() + 1, amount = '10'): void {
  const entry = { type: 'deposit', id: 'entry', amount, timestamp };
  deposits.readHistory(address, [entry as PerpsUserHistoryItem]);
}

it('completes a deposit by its ledger entry, on a phone that is two days fast', async () => {
  await setClockAhead(2 * DAY);
  const { deposits, state } = await startDeposit();
  Object.assign(state.depositRequests[0]!, { status: 'bridging' });
  credit(deposits, Date.now() - 2 * DAY + 60_000);
  expect(state.depositRequests).toMatchObject([{ status: 'completed' }]);
});

it.each([
  { isCarried: true, brought: '9.760046', end: { status: 'completed', amount: '9.760046' } },
  { isCarried: true, brought: '10.444019', end: { status: 'completed', amount: '10.444019' } },
  { isCarried: true, brought: '5', end: { status: 'bridging', amount: '10' } },
  { isCarried: false, brought: '9.760046', end: { status: 'bridging', amount: '10' } },
])('is $end.status once the ledger has $brought for 10, carried by a service: $isCarried', async (one) => {
  const { isCarried, brought, end } = one;
  const { deposits, state, transactions } = await startDeposit();
  transactions.push({ id: 'payment', status: TransactionStatus.confirmed, isIntentComplete: isCarried });
  Object.assign(state.depositRequests[0]!, { status: 'bridging' });
  credit(deposits, undefined, brought);
  expect(state.depositRequests).toMatchObject([end]);
});

it('leaves an amount to the deposit that it equals, though an earlier one is about as large', async () => {
  const { deposits, state } = await startDeposit();
  await deposits.start({ amount: '11' });
  for (const request of state.depositRequests) request.status = 'bridging';
  credit(deposits, undefined, '11');
  expect(state.depositRequests.map(({ amount, status }) => `${amount} ${status}`).sort()).toEqual([
    '10 bridging',
    '11 completed',
  ]);
});

it('reports all the money that it finds at once, for example after a restart', async () => {
  const { deposits, state } = await startDeposit();
  await deposits.start({ amount: '11' });
  for (const request of state.depositRequests) request.status = 'bridging';
  const entry = { type: 'deposit', timestamp: Date.now() + 1 } as PerpsUserHistoryItem;
  deposits.readHistory(address, [
    { ...entry, id: 'one', amount: '10' },
    { ...entry, id: 'other', amount: '11' },
  ]);
  expect(state.lastDepositResult).toEqual({ success: true, amount: '21' });
});

it('has written that the money is there before it places the order, which a restart would call dropped', async () => {
  const order: PerpsOrderParams = { symbol: 'ETH', isBuy: true, size: '1', orderType: 'limit', price: '2000' };
  const { deposits, disk, placeOrder, state } = await startDeposit(order);
  Object.assign(state.depositRequests[0]!, { status: 'bridging' });
  placeOrder.mockImplementation(async () => {
    expect(disk).toMatchObject([{ status: 'completed' }]);
    return { success: true };
  });
  credit(deposits);
  await vi.waitFor(() => expect(state.lastDepositResult).toMatchObject({ order: 'placed' }));
});

it('keeps the error of a payment that did not arrive, because it tells where the money is', async () => {
  const { deposits, state } = await startDeposit();
  const error = { name: 'PayError', code: 'failed', message: 'Relay request failed' };
  deposits.followTransaction({ id: 'payment', status: 'failed', txParams: {}, error } as TransactionMeta, []);
  expect(state.lastDepositResult).toMatchObject({ success: false, transactionError: error });
});

it('has the amount that the user has approved, from then on', async () => {
  const { deposits, state } = await startDeposit();
  const data = encodeUsdcTransfer({ recipient: address as Hex, amount: '100' });
  deposits.followTransaction({ id: 'payment', status: 'approved', txParams: { data } } as TransactionMeta, []);
  expect(state.depositRequests).toMatchObject([{ status: 'pending', amount: '100' }]);
});
