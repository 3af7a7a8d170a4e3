import { DEFAULT_BRIDGE_CONTROLLER_STATE, type QuoteResponse } from '@nembra/bridge-controller';
import type { KeyringTransaction } from '@nembra/keyring-records';
import { MoxelNotAskedError } from '@nembra/moxel-utils';
import type { MultichainTransactionsControllerState } from '@nembra/multichain-transactions-controller';
import { SolScope, toHex } from '@nembra/primitives';
import type { TestRootMessengerOf } from '@nembra/test-kit';
import { createSampleAccount, sampleAccount, sampleSolanaAccount, TestRootMessenger } from '@nembra/test-kit';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import {
  type BridgeHistoryItem,
  BridgeStatusController,
  type BridgeStatusControllerMessenger,
  type BridgeStatusControllerState,
} from '.';

const SOLANA = 1_151_111_081_099_710;
const account = createSampleAccount({
  ...sampleSolanaAccount,
  metadata: { ...sampleSolanaAccount.metadata, moxel: { id: 'solana-moxel' } },
});
const coin = {
  chainId: SOLANA,
  address: '0x0000000000000000000000000000000000000000',
  assetId: `${SolScope.Mainnet}/slip44:501`,
  symbol: 'SOL',
  name: 'Solana',
  decimals: 9,
};
const ether = { ...coin, chainId: 1, assetId: 'eip155:1/slip44:60', symbol: 'ETH', name: 'Ether', decimals: 18 };
const quoteFrom = (srcAsset: typeof coin, destAsset: typeof coin) =>
  ({
    requestId: 'request',
    bridgeId: 'ferry',
    bridges: ['ferry'],
    srcChainId: srcAsset.chainId,
    destChainId: destAsset.chainId,
    srcAsset,
    destAsset,
    srcTokenAmount: '1000',
    destTokenAmount: '2000',
    minDestTokenAmount: '1900',
    feeData: {},
    steps: [],
  }) as unknown as QuoteResponse['quote'];

let controller: BridgeStatusController | undefined;
afterEach(() => controller?.destroy());

type Start = {
  state?: BridgeStatusControllerState;
  /** Answers of the bridge API, by path. */
  answers?: Record<string, unknown>;
  /** Answers of the chains, by hash, or by method if the request names no hash. */
  receipts?: Record<string, unknown>;
  nonEvmTransactions?: MultichainTransactionsControllerState['nonEvmTransactions'];
};

function start({ state, answers = {}, nonEvmTransactions = {}, receipts = {} }: Start) {
  const root: TestRootMessengerOf<BridgeStatusControllerMessenger> = new TestRootMessenger();
  const transactions: TransactionMeta[] = [];
  const reports: unknown[] = [];
  const tracked: string[] = [];
  const requested: string[] = [];
  const provider = {
    request: async ({ method, params: [hash] }: { method: string; params: unknown[] }) => {
      requested.push(method);
      return receipts[typeof hash === 'string' ? hash : method] ?? null;
    },
  };
  const handleRequest = vi.fn(async () => ({ transactionId: 'solana-hash' }) as unknown);
  root.answer({
    'AccountsController:getAccountByAddress': (address) =>
      [account, sampleAccount].find((known) => known.address === address),
    'AuthenticationController:getBearerToken': async () => Promise.reject(new Error('Signed out')),
    'BridgeController:getState': () => DEFAULT_BRIDGE_CONTROLLER_STATE,
    'BridgeController:stopPollingForQuotes': () => {},
    'BridgeController:trackUnifiedSwapBridgeEvent': (name) => void tracked.push(name),
    'MoxelController:handleRequest': handleRequest,
    'MultichainTransactionsController:getState': () => ({ nonEvmTransactions, knownHistories: {} }),
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: {}, cacheTimestamp: 0 }),
    'TransactionController:getState': () => ({ transactions }) as never,
    'TransactionController:updateTransaction': (updated) => {
      transactions.splice(
        transactions.findIndex(({ id }) => id === updated.id),
        1,
        updated,
      );
    },
    'NetworkController:findNetworkClientIdByChainId': () => 'mainnet',
    'NetworkController:getNetworkClientById': () => ({ provider }) as never,
  });
  const messenger: BridgeStatusControllerMessenger = root.createChild('BridgeStatusController', {
    actions: [
      'AccountsController:getAccountByAddress',
      'AuthenticationController:getBearerToken',
      'BridgeController:getState',
      'BridgeController:stopPollingForQuotes',
      'BridgeController:trackUnifiedSwapBridgeEvent',
      'MoxelController:handleRequest',
      'MultichainTransactionsController:getState',
      'RemoteFeatureFlagController:getState',
      'TransactionController:getState',
      'TransactionController:updateTransaction',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getNetworkClientById',
    ],
    events: ['TransactionController:transactionStatusUpdated'],
  });
  controller = new BridgeStatusController({
    messenger,
    state,
    clientId: 'mobile',
    bridgeApiBaseUrl: 'https://bridge.example',
    isAllowedContract: () => true,
    getSimulationConfig: () => undefined,
    flush: async () => {},
    fetch: async (url, init) => {
      const path = new URL(url).pathname;
      if (path === '/updateQuoteStatus') reports.push(JSON.parse(String(init?.body)).status);
      return answers[path] === undefined ? new Response(null, { status: 204 }) : Response.json(answers[path]);
    },
  });
  const tell = (transactionMeta: TransactionMeta) =>
    root.publishAs('TransactionController:transactionStatusUpdated', { transactionMeta });
  return { controller, handleRequest, reports, requested, root, tell, tracked, transactions };
}

it("sends a trade from Solana through the account's Moxel, and follows it by its hash", async () => {
  const status = { status: 'COMPLETE', srcChain: { chainId: SOLANA }, destChain: { chainId: 1, txHash: '0x02' } };
  const { controller, handleRequest, root } = start({
    answers: { '/getTxStatus': status },
    receipts: { '0x02': { status: '0x1', blockNumber: '0x1', logs: [], to: sampleAccount.address, value: '0x7' } },
  });
  const arrived = root.waitUntil('BridgeStatusController:destinationTransactionCompleted');
  const steps = { approval: 'BBBB', trade: 'AAAA' };
  const quoteResponse = {
    ...{ quote: quoteFrom(coin, ether), ...steps, estimatedProcessingTimeInSeconds: 5 },
    destWalletAddress: sampleAccount.address,
  };
  const { id } = await controller.submitTx(account.address, quoteResponse as unknown as QuoteResponse, false);
  expect(id).toBe('solana-hash');
  const agreed = { [coin.assetId]: quoteResponse.quote.srcTokenAmount };
  const reference = expect.any(String);
  const sent = (transaction: string, options: object) =>
    expect.objectContaining({
      moxelId: 'solana-moxel',
      request: expect.objectContaining({
        method: 'signAndSendTransaction',
        params: { transaction, accountId: account.id, scope: SolScope.Mainnet, options },
      }),
    });
  expect(handleRequest).toHaveBeenCalledTimes(2);
  // The Moxel must know that the first transaction may not pay anyone.
  expect(handleRequest).toHaveBeenNthCalledWith(1, sent('BBBB', { agreed, reference, permits: 'AAAA' }));
  expect(handleRequest).toHaveBeenNthCalledWith(2, sent('AAAA', { agreed, reference }));
  expect(await arrived).toEqual(['eip155:1/slip44:60']);
  expect(controller.state.txHistory[id]).toMatchObject({
    txMetaId: id,
    status: { status: 'COMPLETE', srcChain: { txHash: id }, destChain: { txHash: '0x02' } },
  });
});

it.each([
  { found: { transactionId: 'solana-hash' }, status: ['PENDING'] },
  { found: { transactionId: null }, status: ['FAILED'], error: 'The connection has ended' },
  { found: undefined, status: [], error: 'Nobody knows' },
  { failure: new MoxelNotAskedError('It never began'), found: undefined, status: ['FAILED'], error: 'It never began' },
])('reports the right result for a trade whose Moxel did not answer: $found, $error', async (row) => {
  const { failure = new Error('The connection has ended'), found, status, error } = row;
  const { controller, handleRequest } = start({});
  handleRequest.mockRejectedValueOnce(failure);
  if (found) handleRequest.mockResolvedValueOnce(found);
  else handleRequest.mockRejectedValueOnce(new Error('The Moxel does not start'));
  const quoteResponse = { quote: quoteFrom(coin, ether), trade: 'AAAA', estimatedProcessingTimeInSeconds: 5 };
  const submitting = controller.submitTx(account.address, quoteResponse as QuoteResponse, false);
  if (error) await expect(submitting).rejects.toThrow(error);
  else expect(await submitting).toMatchObject({ id: 'solana-hash' });
  expect(Object.values(controller.state.txHistory).map((item) => item.status.status)).toEqual(status);
});

const pending = (changes: Partial<BridgeHistoryItem> = {}): BridgeHistoryItem => ({
  quote: quoteFrom(ether, { ...ether, chainId: 10 }),
  status: { status: 'PENDING', srcChain: { chainId: 1 } },
  account: sampleAccount.address,
  actionId: 'action',
  txMetaId: 'first',
  featureId: 'unified_swap_bridge',
  startTime: Date.now(),
  ...changes,
});
const record = (changes: Partial<TransactionMeta>) =>
  ({
    id: 'first',
    chainId: '0x1',
    type: 'bridge',
    status: 'submitted',
    txParams: { from: sampleAccount.address, to: '0x05', data: '0x01', value: '0x1' },
    ...changes,
  }) as TransactionMeta;

it('keeps following a bridge that was sped up, and fails one that was cancelled', () => {
  const { controller, tell, transactions } = start({
    state: {
      txHistory: { first: pending(), other: pending({ txMetaId: 'other', actionId: 'b' }) },
      quoteUpdateStatusStore: {},
    },
  });
  const faster = record({ id: 'faster', type: 'retry' as never, status: 'confirmed', hash: '0x0f' });
  const cancel = record({ id: 'stop', type: 'cancel', status: 'confirmed', txParams: { from: '0x01', to: '0x01' } });
  const replaced = record({ status: 'dropped', replacedById: 'faster' });
  const cancelled = record({ id: 'other', status: 'dropped', replacedById: 'stop' });
  transactions.push(replaced, faster, cancelled, cancel);
  tell(replaced);
  tell(cancelled);
  expect(Object.keys(controller.state.txHistory).sort()).toEqual(['faster', 'other']);
  expect(controller.state.txHistory.faster?.status).toMatchObject({ status: 'PENDING', srcChain: { txHash: '0x0f' } });
  expect(controller.state.txHistory.other?.status.status).toBe('FAILED');
});

it("wipes an account's trades, except one whose transaction the user can still speed up", () => {
  const txHistory = {
    first: pending(),
    wiped: pending({ actionId: 'other', txMetaId: 'wiped' }),
    foreign: pending({ account: account.address, actionId: 'foreign', txMetaId: 'foreign' }),
  };
  const { controller, transactions } = start({ state: { txHistory, quoteUpdateStatusStore: {} } });
  transactions.push(record({}));
  controller.wipeAccount(sampleAccount.address);
  expect(Object.keys(controller.state.txHistory)).toEqual(['first', 'foreign']);
});

it('lists the trades whose money is on its way, with their approvals, so that clearing the records keeps them', () => {
  const validTo = Date.now() / 1000 + 60;
  const openOrder = { ...order, intentOrder: { ...intentOrder, validTo }, approvalTxId: 'approval' };
  const txHistory = {
    first: pending(openOrder),
    late: pending(order),
    foreign: pending({ ...openOrder, account: '0x01' }),
    bridge: pending({ txMetaId: 'bridge' }),
    lost: pending({ txMetaId: 'lost', startTime: 0 }),
  };
  const { controller } = start({ state: { txHistory, quoteUpdateStatusStore: {} } });
  expect(controller.listUnderWay(sampleAccount.address)).toEqual(['approval', 'first', 'bridge']);
});

it('completes all fields of a confirmed swap, and reports it until the back end has acknowledged it', async () => {
  const swap = pending({ quote: quoteFrom(ether, ether), quoteId: 'quote' });
  const { controller, reports, tell, tracked, transactions } = start({
    state: { txHistory: { first: swap }, quoteUpdateStatusStore: {} },
  });
  const confirmed = record({ type: 'swap', status: 'confirmed', hash: '0x0e' });
  transactions.push(confirmed);
  tell(confirmed);
  expect(controller.state.txHistory.first).toMatchObject({
    completionTime: expect.any(Number),
    status: { status: 'COMPLETE', srcChain: { txHash: '0x0e' } },
  });
  expect(tracked).toEqual(['Unified SwapBridge Completed']);
  await vi.waitFor(() => expect(controller.state.quoteUpdateStatusStore.first?.state).toBe('completed'));
  expect(reports.at(-1)).toBe('FINALISED_SUCCESS');
});

it('reports each of the quotes that one transaction has executed, and forgets them with the account', async () => {
  const sale = (quoteId: string) => pending({ quote: quoteFrom(ether, ether), quoteId, actionId: quoteId });
  const { controller, tell, transactions } = start({
    state: { txHistory: { a: sale('a'), b: sale('b') }, quoteUpdateStatusStore: {} },
  });
  const confirmed = record({ type: 'batch', status: 'confirmed', hash: '0x0e' });
  transactions.push(confirmed);
  tell(confirmed);
  const listReports = () =>
    Object.values(controller.state.quoteUpdateStatusStore).map(({ quoteId, state }) => `${quoteId} ${state}`);
  await vi.waitFor(() => expect(listReports()).toEqual(['a completed', 'b completed']));
  transactions.length = 0;
  controller.wipeAccount(sampleAccount.address);
  expect(controller.state).toEqual({ txHistory: {}, quoteUpdateStatusStore: {} });
});

it('sends the unsent reports of an earlier run', async () => {
  const report = {
    quoteId: 'quote',
    srcChainId: 1,
    state: 'finalised_failed',
    backendStatus: 'FINALISED_FAILED',
    startTime: Date.now(),
  } as const;
  const { controller, reports } = start({ state: { txHistory: {}, quoteUpdateStatusStore: { first: report } } });
  controller.resume();
  await vi.waitFor(() => expect(controller.state.quoteUpdateStatusStore.first?.state).toBe('completed'));
  expect(reports).toEqual(['FINALISED_FAILED']);
});

it('fails an order that was signed, but not posted before the app ended', () => {
  const quote = { ...quoteFrom(ether, ether), intent: {} } as BridgeHistoryItem['quote'];
  const history = { action: pending({ quote, txMetaId: undefined }) };
  const { controller, transactions } = start({ state: { txHistory: history, quoteUpdateStatusStore: {} } });
  transactions.push(record({ type: 'swap', actionId: 'action' }));
  controller.resume();
  expect(controller.state.txHistory.action?.status.status).toBe('FAILED');
  expect(transactions[0]?.status).toBe('failed');
});

const token = {
  ...ether,
  address: `0x${'66'.repeat(20)}`,
  assetId: `eip155:10/erc20:0x${'66'.repeat(20)}`,
  chainId: 10,
};
const payment = (to: string) => ({
  status: '0x1',
  blockNumber: '0x1',
  logs: [
    {
      address: token.address,
      topics: [
        '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef',
        `0x${'0'.repeat(64)}`,
        `0x${'0'.repeat(24)}${to.slice(2).toLowerCase()}`,
      ],
      data: '0x07',
    },
  ],
});
const intentOrder = { id: '0x01', protocol: 'lockkeeper', validTo: 1_000 } as const;
const order = { quote: { ...quoteFrom(ether, ether), intent: {} } as BridgeHistoryItem['quote'], intentOrder };
const transfer = {
  quote: quoteFrom(ether, token),
  status: { status: 'PENDING', srcChain: { chainId: 1, txHash: '0x05' } },
} as const;

it.each([
  { end: 'can still be filled', time: 1_000, status: 'PENDING' },
  { end: 'can no longer be filled', time: 1_001, status: 'FAILED' },
])('an order that the service reports as cancelled has the status $status when it $end', async ({ status, time }) => {
  const { controller, requested } = start({
    state: { txHistory: { first: pending(order) }, quoteUpdateStatusStore: {} },
    answers: { '/getOrderStatus': { id: '0x01', status: 'CANCELLED' } },
    receipts: { latest: { timestamp: toHex(time) } },
  });
  controller.resume();
  await vi.waitFor(() => expect(requested).toContain('eth_getBlockByNumber'));
  await new Promise(setImmediate);
  expect(controller.state.txHistory.first?.status.status).toBe(status);
});

it.each([
  { end: 'an order that no transaction has filled', changes: order, status: 'PENDING' },
  { end: 'a transfer that the other chain does not know', changes: transfer, status: 'PENDING' },
  { end: 'a transfer to somebody else', changes: transfer, receipt: payment(token.address), status: 'PENDING' },
  { end: 'a transfer that has come', changes: transfer, receipt: payment(sampleAccount.address), status: 'COMPLETE' },
])('reads the end of $end from the chain, not from the service', async ({ changes, receipt, status }) => {
  const { controller, requested } = start({
    state: { txHistory: { first: pending(changes) }, quoteUpdateStatusStore: {} },
    answers: {
      '/getOrderStatus': { id: '0x01', status: 'FILLED', txHash: '0x02' },
      '/getTxStatus': {
        status: 'COMPLETE',
        srcChain: { chainId: 1 },
        destChain: { chainId: 10, txHash: '0x02', amount: '9000' },
      },
    },
    receipts: { '0x02': receipt },
  });
  controller.resume();
  await vi.waitFor(() => expect(requested).toContain('eth_getTransactionReceipt'));
  await new Promise(setImmediate);
  expect(controller.state.txHistory.first?.status.status).toBe(status);
  expect(controller.state.txHistory.first?.status.destChain?.amount).toBe(status === 'COMPLETE' ? '7' : undefined);
});

const toHash = { chainId: 10, txHash: '0x02' };
const paid = { '0x02': payment(sampleAccount.address) };
const arrivedBefore = pending({
  ...transfer,
  actionId: 'before',
  status: { ...transfer.status, status: 'COMPLETE', destChain: toHash },
});

it.each([
  { says: 'FAILED', when: 'has paid', destChain: toHash, receipts: paid, status: 'COMPLETE' },
  { says: 'FAILED', when: 'has paid by the balance', receipts: { eth_call: toHex(1905) }, status: 'COMPLETE' },
  {
    says: 'FAILED',
    when: 'has paid one beside it, which is under way',
    other: pending({ ...transfer, actionId: 'beside' }),
    receipts: { eth_call: toHex(1905) },
    status: 'PENDING',
  },
  {
    says: 'FAILED',
    when: 'has paid it and one beside it, which is under way',
    other: pending({ ...transfer, actionId: 'beside' }),
    receipts: { eth_call: toHex(4005) },
    status: 'COMPLETE',
  },
  {
    says: 'COMPLETE',
    when: 'has paid one beside it',
    other: { ...arrivedBefore, completionTime: Date.now() + 60_000 },
    receipts: { eth_call: toHex(1905) },
    status: 'PENDING',
  },
  { says: 'COMPLETE', when: 'has paid by the balance', receipts: { eth_call: toHex(1905) }, status: 'COMPLETE' },
  { says: 'COMPLETE', when: 'names nothing', receipts: { eth_call: toHex(5) }, status: 'PENDING' },
  { says: 'COMPLETE', when: 'names an old one', destChain: toHash, had: '0x1', receipts: paid, status: 'PENDING' },
  {
    says: 'COMPLETE',
    when: 'names one twice',
    destChain: toHash,
    other: arrivedBefore,
    receipts: paid,
    status: 'PENDING',
  },
])('a transfer has the status $status when its service reports $says and $when', async (row) => {
  const { destChain, had = '0x0', other, receipts, says, status } = row;
  const item = pending({ ...transfer, recipientHad: { balance: '5', block: had as '0x0' } });
  const { controller, requested } = start({
    state: { txHistory: { first: item, ...(other && { other }) }, quoteUpdateStatusStore: {} },
    answers: { '/getTxStatus': { status: says, srcChain: { chainId: 1 }, destChain } },
    receipts,
  });
  controller.resume();
  if (says === 'COMPLETE') await vi.waitFor(() => expect(requested.length).toBeGreaterThan(0));
  await new Promise((resolve) => setTimeout(resolve, 20));
  await vi.waitFor(() => expect(controller.state.txHistory.first?.status.status).toBe(status));
});

it.each([
  { status: 'COMPLETE', destChain: toHash, receipts: paid },
  { status: 'FAILED', receipts: { eth_call: toHex(1905) } },
])('a transfer that ended months ago, while the wallet was closed, is told as $status', async (row) => {
  const { destChain, receipts, status } = row;
  const old = pending({ ...transfer, startTime: 0, recipientHad: { balance: '5', block: '0x0' } });
  const { controller } = start({
    state: { txHistory: { first: old }, quoteUpdateStatusStore: {} },
    answers: { '/getTxStatus': { status, srcChain: { chainId: 1 }, destChain } },
    receipts,
  });
  controller.resume();
  await vi.waitFor(() => expect(controller.state.txHistory.first?.status.status).toBe(status));
});

const refunded = (to: string, value: number) => ({
  '0x05': { status: '0x1', blockNumber: '0x1', logs: [] },
  '0x06': { status: '0x1', blockNumber: '0x2', logs: [], to, value: toHex(value) },
});

it.each([
  { later: 'the money arrives', changes: { eth_call: toHex(1905) }, minutes: 1, status: 'COMPLETE' },
  { later: 'the money comes back', changes: refunded(sampleAccount.address, 950), minutes: 1, status: 'FAILED' },
  { later: 'a part of it comes back', changes: refunded(sampleAccount.address, 90), minutes: 9, status: 'PENDING' },
  { later: 'somebody else is paid', changes: refunded(token.address, 950), minutes: 9, status: 'PENDING' },
  { later: 'nothing happens', changes: {}, minutes: 9, status: 'PENDING' },
  { later: 'nothing happens', changes: {}, minutes: 11, status: 'FAILED' },
  { later: 'no node answers', changes: { eth_call: 'nothing' }, minutes: 11, status: 'FAILED' },
])('a transfer that its service calls failed is $status when $later within $minutes minutes', async (row) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const receipts: Record<string, unknown> = { eth_call: toHex(5) };
  const { controller, tracked } = start({
    state: {
      txHistory: { first: pending({ ...transfer, recipientHad: { balance: '5', block: '0x0' } }) },
      quoteUpdateStatusStore: {},
    },
    answers: { '/getTxStatus': { status: 'FAILED', srcChain: { chainId: 1 }, refund: { txHash: '0x06' } } },
    receipts,
  });
  controller.resume();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(controller.state.txHistory.first?.status.status).toBe('PENDING');
  Object.assign(receipts, row.changes);
  await vi.advanceTimersByTimeAsync(row.minutes * 60_000);
  expect(controller.state.txHistory.first?.status.status).toBe(row.status);
  const end = { COMPLETE: ['Unified SwapBridge Completed'], FAILED: ['Unified SwapBridge Failed'], PENDING: [] };
  expect(tracked).toEqual(end[row.status as keyof typeof end]);
});

it.each([
  { when: 'has not come', balances: [5], status: 'FAILED' },
  { when: 'has come, but the node does not answer at first', balances: ['nothing', 1905], status: 'COMPLETE' },
])('a transfer reported as failed before a restart is $status when the money $when', async ({ balances, status }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const answers = { '/getTxStatus': { status: 'FAILED', srcChain: { chainId: 1 } } };
  const txHistory = { first: pending({ ...transfer, recipientHad: { balance: '5', block: '0x0' } }) };
  const receipts: Record<string, string> = { eth_call: toHex(5) };
  const first = start({ state: { txHistory, quoteUpdateStatusStore: {} }, answers, receipts }).controller;
  first.resume();
  await vi.advanceTimersByTimeAsync(60_000);
  first.destroy();
  vi.setSystemTime(Date.now() + 15 * 60_000);
  const { controller } = start({ state: structuredClone(first.state), answers, receipts });
  expect(controller.state.txHistory.first?.status.status).toBe('PENDING');
  controller.resume();
  for (const balance of balances) {
    receipts.eth_call = typeof balance === 'number' ? toHex(balance) : balance;
    await vi.advanceTimersByTimeAsync(9_000);
  }
  expect(controller.state.txHistory.first?.status.status).toBe(status);
});

const laterRefund = { status: 'FAILED', refund: { txHash: '0x06' } };
it.each([
  { since: 'has paid', says: { status: 'COMPLETE', destChain: toHash }, receipts: paid, status: 'COMPLETE' },
  {
    since: 'has paid without saying so',
    says: { status: 'FAILED', destChain: toHash },
    receipts: paid,
    status: 'COMPLETE',
  },
  {
    since: 'has refunded it',
    says: laterRefund,
    receipts: refunded(sampleAccount.address, 950),
    status: 'FAILED',
    refund: laterRefund.refund,
  },
  { since: 'names a refund that the chain does not know', says: laterRefund, receipts: {}, status: 'FAILED' },
  { since: 'has done nothing', says: { status: 'FAILED' }, receipts: { eth_call: toHex(1905) }, status: 'FAILED' },
  {
    since: 'has paid, but the failure is too old',
    days: 8,
    says: { status: 'COMPLETE', destChain: toHash },
    receipts: paid,
    status: 'FAILED',
  },
])('a transfer that failed days ago is $status when its service $since', async (row) => {
  const { days = 2, receipts, refund, says, status } = row;
  const failed = pending({
    ...transfer,
    recipientHad: { balance: '5', block: '0x0' },
    reportedFailedAt: Date.now() - days * 24 * 3_600_000,
    status: { ...transfer.status, status: 'FAILED' },
  });
  const { controller } = start({
    state: { txHistory: { first: failed }, quoteUpdateStatusStore: {} },
    answers: { '/getTxStatus': { srcChain: { chainId: 1 }, ...says } },
    receipts,
  });
  await controller.reviseFailures();
  const { first } = controller.state.txHistory;
  expect({ status: first?.status.status, refund: first?.status.refund }).toEqual({ status, refund });
});

it.each([
  { own: 'failed', status: 'FAILED' },
  { own: 'submitted', status: 'PENDING' },
] as const)(
  'a swap on Solana that its service calls failed, and that the chain shows as $own, is $status',
  async (row) => {
    const status = { status: 'PENDING', srcChain: { chainId: SOLANA, txHash: 'solana-hash' } } as const;
    const swap = pending({ account: account.address, quote: quoteFrom(coin, coin), status });
    const transactions = [{ id: 'solana-hash', status: row.own }] as KeyringTransaction[];
    const { controller } = start({
      state: { txHistory: { first: swap }, quoteUpdateStatusStore: {} },
      answers: { '/getTxStatus': { status: 'FAILED', srcChain: { chainId: SOLANA } } },
      nonEvmTransactions: { [account.id]: { [SolScope.Mainnet]: { transactions, next: null, lastUpdated: 0 } } },
    });
    controller.resume();
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(controller.state.txHistory.first?.status.status).toBe(row.status);
  },
);

it('does not poll a transfer while paused, and polls it at once when resumed', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { controller, requested } = start({
    state: { txHistory: { first: pending(transfer) }, quoteUpdateStatusStore: {} },
    answers: {
      '/getTxStatus': { status: 'COMPLETE', srcChain: { chainId: 1 }, destChain: { chainId: 10, txHash: '0x02' } },
    },
  });
  const countAskedIn = async (ms: number) => {
    requested.length = 0;
    await vi.advanceTimersByTimeAsync(ms);
    return requested.length;
  };
  controller.resume();
  expect(await countAskedIn(60_000)).toBeGreaterThan(1);
  controller.rest();
  expect(await countAskedIn(600_000)).toBe(0);
  controller.resume();
  expect(await countAskedIn(100)).toBe(1);
});

it('names the transaction that it cannot find', () => {
  const { controller } = start({});
  expect(() => controller.restartPollingForFailedAttempts({})).toThrow('Either txMetaId or txHash must be provided');
  expect(() => controller.restartPollingForFailedAttempts({ txMetaId: 'a', txHash: '0x01' })).toThrow(
    'No bridge transaction history found for txMetaId: a',
  );
});
