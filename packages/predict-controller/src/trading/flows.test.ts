import { walletLocked } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import { TestRootMessenger, type TestRootMessengerOf } from '@nembra/test-kit';
import { NoLongerDueError, type TransactionMeta } from '@nembra/transaction-controller';
import { encodeAbiParameters, encodeEventTopics, parseAbi } from 'viem';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { AccountReads } from '../AccountReads';
import { PREDICT_BALANCE_PLACEHOLDER_ADDRESS } from '../constants';
import { NothingToClaimError, PREDICT_ERROR_CODES } from '../errors';
import type { PredictHost } from '../host';
import {
  getDefaultPredictControllerState,
  PredictController,
  type PredictControllerMessenger,
} from '../PredictController';
import { encodeErc20Transfer } from '../polymarket/chain';
import { MATIC_CONTRACTS_V2 } from '../polymarket/contracts';
import { type OrderPreview, type PredictPositionRecord, Side } from '../types/account';
import type { PredictPlatform } from '../types/platform';
import { MoneyFlow } from './MoneyFlow';
import { OrderFlow } from './OrderFlow';

const owner: Hex = `0x${'0a'.repeat(20)}`;
const preview = { marketId: '1', outcomeTokenId: '7', side: Side.BUY, maxAmountSpent: 10 } as OrderPreview;
const wish = { amountUsd: 10, paymentMethod: 'predict_balance' } as const;
const placeOrder = vi.fn();
const previewOrder = vi.fn();
const previewMaxBuyOrder = vi.fn();
const prepareClaim = vi.fn();
const beforeSignClaim = vi.fn();

function createFlows() {
  const state = getDefaultPredictControllerState();
  const events: string[] = [];
  const published: unknown[] = [];
  const call = vi.fn();
  const lock = { isUnlocked: true, open: () => {} };
  const host = {
    state,
    provider: {
      placeOrder,
      previewOrder,
      previewMaxBuyOrder,
      prepareClaim,
      beforeSignClaim,
      clearOptimisticPosition: vi.fn(),
      confirmClaim: vi.fn(),
      noteMoneyMoved: vi.fn(),
    },
    messenger: {
      publish: (_: string, change: unknown) => published.push(change),
      call: (action: string, ...args: unknown[]) =>
        action === 'KeyringController:getState' ? lock : call(action, ...args),
      waitUntil: () =>
        new Promise<void>((resolve) => {
          lock.open = () => {
            lock.isUnlocked = true;
            resolve();
          };
        }),
    },
    isAllowed: () => true,
    update: (change: (draft: typeof state) => void) => change(state),
    reportError: vi.fn(),
    trackEvent: ({ properties }: { properties: Record<string, unknown> }) =>
      events.push([properties.status, properties.failure_reason].filter(Boolean).join(': ')),
  } as unknown as PredictHost;
  const getSigner = (address = owner) => ({ address });
  const accounts = {
    getSigner,
    getEvmAccountAddress: () => owner,
    requireEvmAccountAddress: () => owner,
  } as unknown as AccountReads;
  const orders = new OrderFlow(host, accounts);
  return { state, events, published, call, lock, orders, money: new MoneyFlow(host, accounts, orders) };
}

beforeEach(() => {
  placeOrder.mockReset();
  previewOrder.mockReset().mockResolvedValue(preview);
});

describe('an attempt to buy', () => {
  it('ends once: filled, cancelled, or with another payment method after an error that allows a retry', async () => {
    const { events, orders } = createFlows();
    placeOrder.mockResolvedValueOnce({ spentAmount: 10, receivedAmount: 20 });
    await orders.placeOrder({ preview, attempt: orders.startPredictBuyAttempt(wish) });
    expect(orders.cancelRetryablePredictBuyAttempt()).toBe(false);

    placeOrder.mockRejectedValue(new Error('PREDICT_BUY_ORDER_NOT_FULLY_FILLED'));
    const retried = orders.startPredictBuyAttempt(wish);
    await orders.placeOrder({ preview, attempt: retried });
    await orders.placeOrder({ preview, attempt: orders.startPredictBuyAttempt(wish) });
    orders.selectPaymentToken({ address: '0x1', symbol: 'ONE' });

    placeOrder.mockRejectedValue(Object.assign(new Error('no'), { code: 4001 }));
    await orders.placeOrder({ preview, attempt: orders.startPredictBuyAttempt(wish) });
    orders.trackPredictBuyTerminalEvent({ attemptId: retried.attemptId, status: 'failed' });
    expect(events).toEqual([
      'attempt_started',
      'succeeded',
      'attempt_started',
      'cancelled: User started a new attempt after a retryable order failure',
      'attempt_started',
      'cancelled: User changed payment method after a retryable order failure',
      'attempt_started',
      'cancelled: no',
    ]);
  });
});

it('follows the selected payment method, and clears the previous error', async () => {
  const { state, orders } = createFlows();
  placeOrder.mockRejectedValue(new Error('the venue is closed'));
  expect(await orders.placeOrder({ preview, title: 'Yes' })).toMatchObject({ error: 'the venue is closed' });
  expect(state.activeBuyOrders[owner]).toEqual({
    state: 'preview',
    error: 'the venue is closed',
    errorStage: 'order',
    title: 'Yes',
  });
  orders.selectPaymentToken({ address: '0x1', symbol: 'ONE' });
  expect(state.selectedPaymentToken).toEqual({ address: '0x1', chainId: '', symbol: 'ONE' });
  const paid = { paymentTokenAddress: '0x1', paymentTokenSymbol: 'ONE' };
  expect(state.activeBuyOrders[owner]).toMatchObject({ state: 'pay_with_any_token', ...paid });
  orders.selectPaymentToken({ address: PREDICT_BALANCE_PLACEHOLDER_ADDRESS, symbol: 'x' });
  expect(state.selectedPaymentToken).toBeNull();
  expect(state.activeBuyOrders[owner]).toMatchObject({ state: 'preview' });
  expect(state.activeBuyOrders[owner]).not.toHaveProperty('error');
});

it('places an order at once if its deposit has already arrived, for the account that paid', async () => {
  const { state, orders, call } = createFlows();
  const payer: Hex = `0x${'0b'.repeat(20)}`;
  call.mockReturnValue([{ id: 'paid', status: 'confirmed', txParams: { from: payer } }]);
  placeOrder.mockResolvedValue({ spentAmount: 10, receivedAmount: 20 });
  expect(await orders.placeOrder({ preview, transactionId: 'paid' })).toEqual({ status: 'depositing' });
  await vi.waitFor(() => expect(state.activeBuyOrders).toEqual({}));
  expect(placeOrder).toHaveBeenCalledExactlyOnceWith({ preview, signer: { address: payer } });
});

it.each([
  { present: 45, isPlaced: true },
  { present: 900, isPlaced: false },
])('after a deposit that took minutes, a bet on 25 shares that are now $present is placed: $isPlaced', async (now) => {
  const { state, published, orders, call } = createFlows();
  call.mockReturnValue([{ id: 'paid', status: 'confirmed', txParams: { from: owner } }]);
  placeOrder.mockResolvedValue({ spentAmount: 10, receivedAmount: 20 });
  previewOrder.mockResolvedValue({ ...preview, minAmountReceived: now.present });
  await orders.placeOrder({ preview: { ...preview, minAmountReceived: 25 }, transactionId: 'paid' });
  await vi.waitFor(() => expect(published).toHaveLength(1));
  expect(published).toMatchObject([{ type: 'order', status: now.isPlaced ? 'confirmed' : 'failed' }]);
  expect(placeOrder).toHaveBeenCalledTimes(now.isPlaced ? 1 : 0);
  expect(state.activeBuyOrders[owner]?.state).toBe(now.isPlaced ? undefined : 'preview');
});

it.each([
  { name: 'a minute later', minutes: 1, told: { status: 'confirmed', amount: 10 } },
  { name: 'too late', minutes: 11, told: { status: 'failed', errorMessage: PREDICT_ERROR_CODES.WALLET_LOCKED } },
  { name: 'by the next user after the wallet was erased', minutes: 1, told: undefined },
])('ends an order whose deposit came while the wallet was locked, which is unlocked $name', async (next) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { state, published, orders, call, lock } = createFlows();
  lock.isUnlocked = false;
  call.mockReturnValue([{ id: 'paid', status: 'submitted', txParams: { from: owner } }]);
  placeOrder.mockResolvedValue({ spentAmount: 10, receivedAmount: 20 });
  await orders.placeOrder({ preview, transactionId: 'paid' });
  const placing = orders.placePendingOrder(owner, 'paid', 10);
  expect(state.activeBuyOrders[owner]?.state).toBe('depositing');
  if (!next.told) state.activeBuyOrders = {};
  vi.setSystemTime(Date.now() + next.minutes * 60_000);
  lock.open();
  await placing;
  expect(published).toMatchObject(next.told ? [{ type: 'order', ...next.told }] : []);
  expect(placeOrder).toHaveBeenCalledTimes(next.told?.status === 'confirmed' ? 1 : 0);
});

it('sends a paid order again at the next unlock if the wallet was locked before it had signed', async () => {
  const { published, orders, call, lock } = createFlows();
  call.mockReturnValue([{ id: 'paid', status: 'submitted', txParams: { from: owner } }]);
  placeOrder.mockImplementationOnce(async () => {
    lock.isUnlocked = false;
    throw walletLocked();
  });
  placeOrder.mockResolvedValue({ spentAmount: 10, receivedAmount: 20 });
  await orders.placeOrder({ preview, transactionId: 'paid' });
  const placing = orders.placePendingOrder(owner, 'paid', 10);
  await vi.waitFor(() => expect(lock.isUnlocked).toBe(false));
  // The sheet closes with the lock.
  orders.clearActiveOrder(owner);
  await vi.waitFor(() => {
    lock.open();
    expect(lock.isUnlocked).toBe(true);
  });
  await placing;
  expect(placeOrder).toHaveBeenCalledTimes(2);
  expect(published).toMatchObject([{ type: 'order', status: 'confirmed', amount: 10 }]);
});

it.each([
  { name: 'the agreed stake if the fee is the same', size: 10, fee: 0.4, most: 10, stake: 10 },
  { name: 'what the deposit covers if the fee has grown', size: 10, fee: 0.44, most: 9.96, stake: 9.96 },
  { name: 'a dollar, the least that the venue takes', size: 1, fee: 0.44, most: 0.96, stake: 1 },
])('after a deposit bets $name', async ({ size, fee, most, stake }) => {
  const { orders, call } = createFlows();
  const withFee = (marketFee: number) => ({ fees: { totalFee: 0, marketFee } }) as OrderPreview;
  const agreed = { ...preview, ...withFee(0.4), maxAmountSpent: size, minAmountReceived: 2 * size };
  call.mockReturnValue([{ id: 'paid', status: 'confirmed', txParams: { from: owner } }]);
  placeOrder.mockResolvedValue({ spentAmount: stake, receivedAmount: 20 });
  previewOrder.mockResolvedValue({ ...agreed, ...withFee(fee) });
  previewMaxBuyOrder.mockResolvedValue({ ...agreed, ...withFee(fee), maxAmountSpent: most });
  await orders.placeOrder({ preview: agreed, transactionId: 'paid' });
  await vi.waitFor(() => expect(placeOrder).toHaveBeenCalledOnce());
  const { preview: sent } = placeOrder.mock.calls[0]![0];
  expect(sent).toMatchObject({ maxAmountSpent: stake, minAmountReceived: 2 * stake });
  expect(sent.agreedAmount ?? sent.maxAmountSpent).toBe(size);
});

it('cancels a payment whose sheet was closed while it was being prepared', async () => {
  const { state, orders, call } = createFlows();
  orders.host.provider.prepareDeposit = async () => ({ transactions: [{ params: {} }] }) as never;
  call.mockImplementation((action: string) => {
    if (action !== 'TransactionController:addTransaction') return [];
    orders.clearActiveOrder(owner);
    return { transactionMeta: { id: 'late' } };
  });
  expect(await orders.initPayWithAnyToken()).toMatchObject({ success: false });
  expect(call).toHaveBeenLastCalledWith('ApprovalController:rejectRequest', 'late', expect.anything());
  expect(state.activeBuyOrders).toEqual({});
});

describe('deposits, withdrawals and claims', () => {
  const transaction = (change: object) =>
    ({ id: 'one', status: 'confirmed', txParams: { from: owner }, ...change }) as unknown as TransactionMeta;
  const won = { marketId: '1', status: 'won', currentValue: 12 } as PredictPositionRecord;
  const payout = (units: bigint) => ({
    address: MATIC_CONTRACTS_V2.conditionalTokens,
    topics: encodeEventTopics({
      abi: PAYOUT,
      args: { redeemer: owner, collateralToken: owner, parentCollectionId: `0x${'0'.repeat(64)}` },
    }),
    data: encodeAbiParameters(
      [{ type: 'bytes32' }, { type: 'uint256[]' }, { type: 'uint256' }],
      [`0x${'1'.repeat(64)}`, [1n, 2n], units],
    ),
  });

  it.each([
    {
      name: 'a deposit less its fees',
      change: {
        type: 'predictDeposit',
        nembraPay: { totalFiat: '100', bridgeFeeFiat: '1.5', networkFeeFiat: '0.5' },
      },
      told: { type: 'deposit', status: 'confirmed', amount: 98 },
    },
    {
      name: 'a deposit by what arrives, although its network fee was lower than the highest possible one',
      change: {
        type: 'predictDeposit',
        nembraPay: { totalFiat: '105', bridgeFeeFiat: '1', networkFeeFiat: '1', targetFiat: '100' },
      },
      told: { type: 'deposit', status: 'confirmed', amount: 100 },
    },
    {
      name: 'a deposit of the dollar itself, which has no quote',
      change: {
        type: 'predictDeposit',
        txParams: { from: owner, data: encodeErc20Transfer({ to: owner, value: 20_000_000n }) },
        nembraPay: { totalFiat: '0', bridgeFeeFiat: '0', networkFeeFiat: '0' },
      },
      told: { type: 'deposit', status: 'confirmed', amount: 20 },
    },
    {
      name: 'a deposit of which a fee is unknown',
      change: { type: 'predictDeposit', nembraPay: { totalFiat: '100', bridgeFeeFiat: '?' } },
      told: { type: 'deposit', status: 'confirmed', amount: undefined },
    },
    {
      name: 'a claim by what was paid out',
      change: { type: 'predictClaim', txReceipt: { logs: [payout(1_500_000n), payout(500_000n), { address: owner }] } },
      told: { type: 'claim', status: 'confirmed', amount: 2 },
    },
    {
      name: 'a claim of winnings that has paid nothing as a failure',
      change: { type: 'predictClaim', txReceipt: { logs: [payout(0n)] } },
      told: { type: 'claim', status: 'failed', amount: 0 },
    },
    {
      name: 'a claim on its way by what was won',
      change: { type: 'predictClaim', status: 'approved' },
      told: { type: 'claim', status: 'approved', amount: 12 },
    },
  ])('are reported once: $name', ({ change, told }) => {
    const { state, events, published, money } = createFlows();
    state.claimablePositions[owner.toUpperCase().replace('0X', '0x')] = [won];
    for (const _ of [1, 2]) money.handleTransactionStatusUpdate({ transactionMeta: transaction(change) });
    expect(published).toHaveLength(1);
    expect(published[0]).toMatchObject(told.amount === undefined ? { type: told.type, status: told.status } : told);
    expect((published[0] as { amount?: number }).amount).toBe(told.amount);
    expect(events).toHaveLength(told.status === 'approved' ? 0 : 1);
  });

  it.each([
    { change: 'sped up', difference: { type: 'retry' }, status: 'confirmed' },
    {
      change: 'cancelled',
      difference: { type: 'cancel', nestedTransactions: undefined, txParams: { from: owner, to: owner } },
      status: 'failed',
    },
  ])('reports a withdrawal once that was $change', ({ difference, status }) => {
    const { published, call, money } = createFlows();
    const txParams = { from: owner, to: MATIC_CONTRACTS_V2.collateral };
    const withdrawal = { nestedTransactions: [{ type: 'predictWithdraw' }], txParams };
    const other = transaction({ ...withdrawal, id: 'two', ...difference });
    const first = transaction({ ...withdrawal, status: 'dropped', replacedById: 'two' });
    call.mockReturnValue([other]);
    for (const transactionMeta of [other, first]) money.handleTransactionStatusUpdate({ transactionMeta });
    expect(published).toMatchObject([{ type: 'withdraw', status, transactionId: 'one' }]);
  });

  it('keeps a claim when an earlier one ends, and never has the owner send its placeholder', async () => {
    const { state, money } = createFlows();
    state.claimablePositions[owner] = [won];
    state.pendingClaims[owner] = '0xlater';
    const claim = { type: 'predictClaim', txParams: { from: owner, to: MATIC_CONTRACTS_V2.conditionalTokens } };
    money.handleTransactionStatusUpdate({
      transactionMeta: transaction({ ...claim, status: 'failed', batchId: '0x1' }),
    });
    expect(state.pendingClaims[owner]).toBe('0xlater');
    money.handleTransactionStatusUpdate({
      transactionMeta: transaction({ ...claim, id: 'two', status: 'rejected', batchId: '0xlater' }),
    });
    expect(state.pendingClaims).toEqual({});
    await expect(money.beforeSign({ transactionMeta: transaction(claim) })).rejects.toThrow('ended');
  });

  it('no longer lists winnings that were claimed from another device', async () => {
    const { state, money } = createFlows();
    state.claimablePositions[owner] = [won];
    prepareClaim.mockRejectedValueOnce(new Error('Network request failed'));
    await expect(money.claimWithConfirmation()).rejects.toThrow('Network');
    expect(state.claimablePositions[owner]).toEqual([won]);
    prepareClaim.mockRejectedValueOnce(new NothingToClaimError());
    await expect(money.claimWithConfirmation()).rejects.toThrow(NothingToClaimError);
    expect(state.claimablePositions[owner]).toEqual([]);
  });

  it('withdraws the request of a claim that another device has made in the meantime', async () => {
    const { state, money } = createFlows();
    state.claimablePositions[owner] = [won];
    state.pendingClaims[owner] = '0xbatch';
    const transactionMeta = transaction({ type: 'predictClaim', batchId: '0xbatch' });
    beforeSignClaim.mockRejectedValueOnce(new NothingToClaimError());
    await expect(money.beforeSign({ transactionMeta })).rejects.toEqual(new NoLongerDueError('paid'));
    state.claimablePositions[owner] = [];
    await expect(money.beforeSign({ transactionMeta })).rejects.toEqual(new NoLongerDueError('paid'));
  });

  it('does not take another transaction of the sender for the claim', () => {
    const { state, money } = createFlows();
    state.claimablePositions[owner] = [won];
    state.pendingClaims[owner] = '0xbatch';
    expect(money.getPendingClaimContext(transaction({ type: 'simpleSend' }))).toBeUndefined();
    expect(money.getPendingClaimContext(transaction({ type: 'predictClaim', batchId: '0xbatch' }))).toBeDefined();
    expect(() => money.getPendingClaimContext(transaction({ type: 'predictClaim', batchId: '0xother' }))).toThrow(
      'does not match',
    );
  });
});

it('corrects the report of a withdrawal when its sped-up transaction is found late', () => {
  const records: TransactionMeta[] = [];
  const root: TestRootMessengerOf<PredictControllerMessenger> = new TestRootMessenger();
  root.answer({
    'TransactionController:getTransactions': ({ searchCriteria = {} } = {}) =>
      records.filter((record) =>
        Object.entries(searchCriteria).every(([field, value]) => record[field as keyof TransactionMeta] === value),
      ),
  });
  const controller = new PredictController({
    messenger: root.createChild('PredictController', {
      actions: ['TransactionController:getTransactions'],
      events: ['TransactionController:transactionStatusUpdated'],
    }),
    platform: { isAllowed: () => true, reportError() {}, trackEvent() {} } as unknown as PredictPlatform,
    flush: async () => undefined,
  });
  const tell = (transactionMeta: TransactionMeta) =>
    root.publishAs('TransactionController:transactionStatusUpdated', { transactionMeta });

  const lost: TransactionMeta = {
    id: 'one',
    chainId: '0x89',
    networkClientId: 'polygon',
    time: 1,
    type: 'predictWithdraw',
    status: 'dropped',
    txParams: { from: owner, to: MATIC_CONTRACTS_V2.collateral },
  };
  tell(lost);
  const faster: TransactionMeta = { ...lost, id: 'two', type: 'retry', status: 'confirmed' };
  records.push({ ...lost, replacedById: faster.id }, faster);
  for (const _ of [1, 2]) tell(faster);
  expect(controller.takeUntoldChanges()).toMatchObject([
    { type: 'withdraw', status: 'failed', transactionId: 'one' },
    { type: 'withdraw', status: 'confirmed', transactionId: 'one' },
  ]);
});

const PAYOUT = parseAbi([
  'event PayoutRedemption(address indexed redeemer, address indexed collateralToken, bytes32 indexed parentCollectionId, bytes32 conditionId, uint256[] indexSets, uint256 payout)',
]);
