import { toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it, vi } from 'vitest';
import type { TransactionPayControllerMessenger } from '../types';
import { reviseFailures } from './reviseFailures';

afterEach(() => vi.unstubAllGlobals());

const account = '0x00000000000000000000000000000000000000a1';
const coin = '0x0000000000000000000000000000000000000000';
const deposit = `0x${'a'.repeat(64)}`;
const payout = `0x${'b'.repeat(64)}`;
const money = { account, token: coin, amount: '100', note: { balance: '5', block: '0x1' } };
const part = {
  ...{ index: 0, count: 1, reference: { requestId: '0x1' }, sourceHash: deposit },
  expectation: { arrival: { ...money, chainId: '0xa' }, refund: { ...money, chainId: '0x1' } },
};
const settlement = { recipient: account, tokenAddress: coin, chainId: '0xa', minimumAmount: '98' };
const arrived = { status: 'success', txHashes: [payout] };
const refunded = { status: 'refund', txHashes: [payout] };

it.each([
  { since: 'has paid', says: arrived, end: { status: 'confirmed', hash: payout } },
  { since: 'has paid without saying so', says: { ...arrived, status: 'failure' }, end: { status: 'confirmed' } },
  { since: 'has refunded it', says: refunded, end: { status: 'failed', error: { code: 'refunded' } } },
  {
    since: 'still reports a failure, and the balance has grown',
    says: { status: 'failure' },
    balance: 105,
    end: { status: 'failed', error: { code: 'failed' } },
  },
  {
    since: 'reports a refund without a transaction, and the balance has grown',
    says: { status: 'refund' },
    balance: 105,
    end: { status: 'failed', error: { code: 'failed' } },
  },
  {
    since: 'has paid, and the deposit that should follow was never sent',
    progress: { settlement, payment: part },
    says: arrived,
    end: { status: 'failed', error: { code: 'failed' } },
  },
  {
    since: 'has refunded it, and a deposit should have followed',
    progress: { settlement, payment: part },
    says: refunded,
    end: { status: 'failed', error: { code: 'refunded' } },
  },
  { since: 'is no longer asked', days: 8, says: arrived, end: { status: 'failed' } },
])('a failed payment whose provider $since', async ({ balance = 5, days = 2, end, progress = part, says }) => {
  const request = vi.fn(async () => Response.json({ inTxHashes: [deposit], txHashes: [], ...says }));
  vi.stubGlobal('fetch', request);
  const record = {
    id: '1',
    status: 'failed',
    time: 0,
    txParams: { from: account },
    error: { name: 'PayError', message: 'Relay request failed with status: failure', code: 'failed' },
    nembraPay: { claimedAt: { failed: Date.now() - days * 24 * 3_600_000 }, progress, strategy: 'relay' },
  } as unknown as TransactionMeta;
  const state = { transactions: [record] };
  const transaction = { to: account, value: toHex(100) };
  const receipt = { status: '0x1', blockNumber: '0x2', logs: [] };
  const chain: Record<string, unknown> = {
    eth_getBalance: toHex(balance),
    eth_getTransactionByHash: transaction,
    eth_getTransactionReceipt: receipt,
  };
  const answers: Record<string, (...args: never[]) => unknown> = {
    'KeyringController:getState': () => ({ keyrings: [] }),
    'NetworkController:findNetworkClientIdByChainId': () => 'node',
    'NetworkController:getNetworkClientById': () => ({
      provider: { request: async ({ method }: { method: string }) => chain[method] ?? null },
    }),
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: {} }),
    'TransactionController:getState': () => state,
    'TransactionController:updateTransaction': (changed: TransactionMeta) => {
      state.transactions = [changed];
    },
    'TransactionPayController:getServices': () => ({ relayUrl: 'https://relay.example' }),
  };
  const call = (action: string, ...args: never[]) => answers[action]!(...args);
  const messenger = { call } as unknown as TransactionPayControllerMessenger;
  await reviseFailures({ messenger, signal: new AbortController().signal });
  expect(state.transactions[0]).toMatchObject(end);
  expect(state.transactions[0]?.error === undefined).toBe(end.status === 'confirmed');
  expect(request).toHaveBeenCalledTimes(days > 7 ? 0 : 1);
});
