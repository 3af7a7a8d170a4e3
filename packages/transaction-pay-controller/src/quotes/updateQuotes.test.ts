import { afterEach, expect, it, vi } from 'vitest';
import type { PayStrategy, TransactionPayControllerMessenger, TransactionPayData } from '../types';
import { InFlight } from './InFlight';
import { updateQuotes } from './updateQuotes';

const strategy = vi.hoisted(() => ({ getQuotes: vi.fn() }));
vi.mock('../strategies/registry', () => ({
  getStrategiesByName: () => [{ name: 'fiat', strategy: strategy as unknown as PayStrategy }],
  checkStrategySupport: () => true,
  checkStrategyQuoteSupport: () => true,
}));
vi.mock('../utils/accounts', () => ({ accountSupports7702: () => false }));
afterEach(() => vi.clearAllMocks());

it('leaves a purchase the quotes that it was begun with', async () => {
  const txParams = { from: '0x00000000000000000000000000000000000000a1' };
  const transactions = [{ id: '7', status: 'unapproved', txParams, type: 'perpsDeposit', chainId: '0x1' }];
  const begun = { fiatPayment: { selectedPaymentMethodId: 'card' }, isLoading: false, quotes: ['shown'], tokens: [] };
  const state = { transactionData: { 7: begun as unknown as TransactionPayData }, transactions };
  strategy.getQuotes.mockImplementation(async () => {
    const { fiatPayment } = state.transactionData[7];
    state.transactionData[7] = { ...state.transactionData[7], fiatPayment: { ...fiatPayment, orderId: 'order' } };
    return [];
  });

  await updateQuotes({
    getStrategies: () => ['fiat'],
    inFlight: new InFlight(),
    messenger: { call: () => state } as unknown as TransactionPayControllerMessenger,
    transactionData: state.transactionData[7],
    transactionId: '7',
    updateTransactionData: (_, change) => {
      const next = { ...state.transactionData[7] };
      change(next);
      state.transactionData[7] = next;
    },
  });
  expect(state.transactionData[7]).toMatchObject({ isLoading: false, quotes: ['shown'] });
});
