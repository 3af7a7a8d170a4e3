import { ConnectionLostError, HttpError } from '@nembra/controller-host';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it, vi } from 'vitest';
import type {
  PayStrategy,
  TransactionPayControllerMessenger,
  TransactionPayData,
  TransactionPayPaymentToken,
} from '../types';
import { InFlight } from './InFlight';
import { refreshQuotes } from './refreshQuotes';
import { updateQuotes } from './updateQuotes';
import { buildNoOpQuote } from './values';

const strategy = vi.hoisted(() => ({ getQuotes: vi.fn() }));
vi.mock('../strategies/registry', () => ({
  getStrategiesByName: () => [{ name: 'fiat', strategy: strategy as unknown as PayStrategy }],
  checkStrategySupport: () => true,
  checkStrategyQuoteSupport: () => true,
}));
vi.mock('../utils/accounts', () => ({ accountSupports7702: () => false }));
afterEach(() => vi.clearAllMocks());

function createPayment(quotes: unknown[]) {
  const txParams = { from: '0x00000000000000000000000000000000000000a1' };
  const transactions = [{ id: '7', status: 'unapproved', txParams, type: 'perpsDeposit', chainId: '0x1' }];
  const data = { fiatPayment: { selectedPaymentMethodId: 'card' }, isLoading: false, quotes, tokens: [] };
  const state = { transactionData: { 7: data as unknown as TransactionPayData }, transactions };
  const update = {
    getStrategies: () => ['fiat'],
    inFlight: new InFlight(),
    messenger: { call: () => state } as unknown as TransactionPayControllerMessenger,
    updateTransactionData: (_: string, change: (data: TransactionPayData) => void) => {
      const next = { ...state.transactionData[7] };
      change(next);
      state.transactionData[7] = next;
    },
  };
  return { state, update };
}

it('keeps the quotes that a purchase was started with', async () => {
  const { state, update } = createPayment(['shown']);
  strategy.getQuotes.mockImplementation(async () => {
    const { fiatPayment } = state.transactionData[7];
    state.transactionData[7] = { ...state.transactionData[7], fiatPayment: { ...fiatPayment, orderId: 'order' } };
    return [];
  });

  await updateQuotes({ ...update, transactionData: state.transactionData[7], transactionId: '7' });
  expect(state.transactionData[7]).toMatchObject({ isLoading: false, quotes: ['shown'] });
});

it.each([
  { name: 'by a price of the wallet', usd: '12.5', noted: '12.5' },
  { name: 'but by no claim of a service', usd: '50', unpricedTarget: '7' },
  { name: 'but not as nothing where it has no price', usd: '0', unpricedTarget: '7' },
])('records the arriving amount for the history, $name', async ({ noted, unpricedTarget, usd }) => {
  const { state, update } = createPayment([]);
  const call = vi.fn((_action: string, _record?: TransactionMeta) => state);
  const messenger = { call } as unknown as TransactionPayControllerMessenger;
  const nothing = buildNoOpQuote('0x00000000000000000000000000000000000000a1', {} as TransactionPayPaymentToken);
  const quote = { ...nothing, strategy: 'relay', targetAmount: { fiat: usd, usd }, unpricedTarget };
  strategy.getQuotes.mockResolvedValueOnce([quote]);
  await updateQuotes({ ...update, messenger, transactionData: state.transactionData[7], transactionId: '7' });
  const [, record] = call.mock.calls.find(([action]) => action === 'TransactionController:updateTransaction') ?? [];
  expect(record?.nembraPay).toMatchObject({ strategy: 'fiat', targetFiat: noted });
});

it.each([
  { name: 'nobody has answered', failure: new ConnectionLostError('Network request failed'), ageMs: 30_001 },
  { name: 'no quote could be tried out', failure: new HttpError(503, 'Busy'), ageMs: 30_001 },
  {
    name: 'the clock has been set back',
    failure: new ConnectionLostError('Network request failed'),
    ageMs: -3_600_000,
  },
])('asks again when $name, and not when there is no way to pay', async ({ failure, ageMs }) => {
  const { state, update } = createPayment([]);
  strategy.getQuotes.mockRejectedValueOnce(failure).mockResolvedValue([]);
  await updateQuotes({ ...update, transactionData: state.transactionData[7], transactionId: '7' });
  await refreshQuotes(update);
  expect(strategy.getQuotes).toHaveBeenCalledOnce();
  for (let look = 0; look < 2; look++) {
    state.transactionData[7] = { ...state.transactionData[7], quotesLastUpdated: Date.now() - ageMs };
    await refreshQuotes(update);
  }
  expect(strategy.getQuotes).toHaveBeenCalledTimes(2);
});
