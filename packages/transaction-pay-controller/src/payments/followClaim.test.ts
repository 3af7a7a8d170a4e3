import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { TransactionPayControllerMessenger } from '../types';
import { followClaim } from './followClaim';
import type { Claim } from './judgeClaim';

const account = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const stranger: Hex = `0x${'b'.repeat(64)}`;
const money = { account, chainId: '0x1', token, amount: '100', note: { balance: '5', block: '0x1' } } as const;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

type World = {
  /** The node does not answer for NaN. */
  balances: number[];
  beside?: TransactionMeta;
  hasNode?: boolean;
  expiresAt?: number;
  receipt?: object;
  /** The payment's record, if an earlier run of the app has followed the payment. */
  record?: TransactionMeta;
  sourceHash?: Hex;
  /** The expected arrival, if it differs from the paid amount. */
  target?: string;
};

/** Follows a payment whose provider reports `end`, on a chain where successive reads give `balances`. */
function follow(
  end: Claim['end'],
  {
    balances,
    beside,
    expiresAt,
    hasNode = true,
    receipt,
    record = { id: '1', time: 0 } as TransactionMeta,
    sourceHash,
    target = '100',
  }: World,
) {
  const request = async ({ method }: { method: string }) => {
    if (method === 'eth_getLogs') return [];
    if (method === 'eth_getTransactionReceipt' && receipt) return receipt;
    if (method !== 'eth_call') return null;
    const balance = balances.length > 1 ? balances.shift()! : balances[0]!;
    if (Number.isNaN(balance)) throw new Error('No answer');
    return `0x${balance.toString(16)}`;
  };
  const answers: Record<string, (...args: never[]) => unknown> = {
    'NetworkController:findNetworkClientIdByChainId': () => {
      if (!hasNode) throw new Error('The network is not known');
    },
    'NetworkController:getNetworkClientById': () => ({ provider: { request } }),
    'TransactionController:getState': () => ({ transactions: [record, ...(beside ? [beside] : [])] }),
    'TransactionController:updateTransaction': (changed: TransactionMeta) => Object.assign(record, changed),
  };
  const messenger = {
    call: (action: string, ...args: never[]) => answers[action]!(...args),
  } as unknown as TransactionPayControllerMessenger;
  const claim = { end, message: 'By its word', hash: stranger, hashes: [stranger], takenBy: [stranger] };
  const followed = followClaim({
    ask: async () => claim,
    expectation: { arrival: { ...money, amount: target }, refund: money },
    expiresAt,
    intervalMs: 1000,
    messenger,
    signal: new AbortController().signal,
    sourceHash,
    transactionId: '1',
  });
  const state = { claim, record, outcome: 'open' as unknown };
  followed.then(
    () => {
      state.outcome = 'arrived';
    },
    ({ code }) => {
      state.outcome = code;
    },
  );
  return state;
}

it.each([
  { end: 'arrived', balances: [5, 5, 105], first: 'open', last: 'arrived', claim: undefined },
  { end: 'arrived', balances: [5], first: 'open', last: 'arrived', claim: 'unseen' },
  { end: 'refunded', balances: [5, 5, 104], first: 'open', last: 'refunded', claim: 'returning' },
  { end: 'refunded', balances: [5], first: 'open', last: 'unseen', claim: 'returning' },
  { end: 'refunded', balances: [5], hasNode: false, first: 'unseen', last: 'unseen', claim: undefined },
  { end: 'failed', balances: [105], first: 'arrived', last: 'arrived', claim: undefined },
  { end: 'failed', balances: [5], first: 'failed', last: 'failed', claim: undefined },
] as const)('a provider says "$end", and the balances $balances tell "$last"', async (row) => {
  const state = follow(row.end, { ...row, balances: [...row.balances] });
  await vi.advanceTimersByTimeAsync(500);
  expect(state.outcome).toBe(row.first);
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  expect(state.outcome).toBe(row.last);
  expect(state.record.nembraPay?.claim).toBe(row.claim);
});

it.each([
  { end: 'refunded', target: '40', balances: [45], last: 'arrived' },
  { end: 'arrived', target: '200', balances: [105], last: 'refunded' },
] as const)('a provider keeps saying "$end" of a payment that has $last', async ({ balances, end, last, target }) => {
  const state = follow(end, { balances: [...balances], target });
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  expect(state.outcome).toBe(last);
});

const word = (address: string) => `0x${address.slice(2).padStart(64, '0')}`;
const transferIn = (blockNumber: string, from: string, to: string) => ({
  blockNumber,
  status: '0x1',
  logs: [
    {
      address: token,
      topics: ['0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef', word(from), word(to)],
      data: '0x64',
    },
  ],
});

it.each([
  { is: 'older than the payment', block: '0x1', first: 'open', claim: 'unseen' },
  { is: 'later', block: '0x2', first: 'arrived', claim: undefined },
])('a transaction that paid the account and is $is: $first', async ({ block, claim, first }) => {
  const state = follow('arrived', { balances: [5], receipt: transferIn(block, stranger.slice(0, 42), account) });
  await vi.advanceTimersByTimeAsync(500);
  expect(state.outcome).toBe(first);
  await vi.advanceTimersByTimeAsync(15 * 60_000);
  expect(state.record.nembraPay?.claim).toBe(claim);
});

it('a payment reported as failed has arrived when the named transaction paid the account', async () => {
  const state = follow('failed', { balances: [5], receipt: transferIn('0x2', stranger.slice(0, 42), account) });
  await vi.advanceTimersByTimeAsync(500);
  expect(state.outcome).toBe('arrived');
});

it.each([
  { money: 'can be taken for 5 minutes', receipt: undefined, minutes: 5 },
  { money: 'was taken once before', receipt: transferIn('0x1', account, stranger.slice(0, 42)), minutes: 5 },
  { money: 'has been taken, and may come', receipt: transferIn('0x2', account, stranger.slice(0, 42)), minutes: 10 },
])('a provider reports "failed" while the money $money: told after $minutes minutes', async ({ minutes, receipt }) => {
  const state = follow('failed', { balances: [5], expiresAt: Date.now() + 5 * 60_000, receipt });
  await vi.advanceTimersByTimeAsync((minutes - 1) * 60_000);
  expect(state.outcome).toBe('open');
  await vi.advanceTimersByTimeAsync(2 * 60_000);
  expect(state.outcome).toBe('failed');
});

it('a payment reported as failed too early has arrived', async () => {
  const state = follow('failed', { balances: [5, 5, 5, 5, 105], sourceHash: stranger });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(state.outcome).toBe('arrived');
});

it.each([
  { when: 'has not come', balances: [5], outcome: 'failed' },
  { when: 'has come, but the node does not answer at first', balances: [Number.NaN, 105], outcome: 'arrived' },
])('a payment reported as failed before a restart of the app is $outcome when the money $when', async (row) => {
  const { outcome, record } = follow('failed', { balances: [5], sourceHash: stranger });
  await vi.advanceTimersByTimeAsync(1_000);
  expect(outcome).toBe('open');
  vi.clearAllTimers();
  vi.setSystemTime(Date.now() + 15 * 60_000);
  const resumed = follow('failed', { balances: row.balances, record, sourceHash: stranger });
  await vi.advanceTimersByTimeAsync(3_000);
  expect(resumed.outcome).toBe(row.outcome);
});

it.each([
  { first: 'failed', last: 'refunded', claim: 'returning' },
  { first: 'failed', last: 'arrived', claim: undefined },
  { first: 'refunded', last: 'arrived', claim: undefined },
] as const)('a provider corrects "$first" to "$last", and the money comes four minutes later', async (row) => {
  const balances = [5];
  const state = follow(row.first, { balances, sourceHash: stranger });
  await vi.advanceTimersByTimeAsync(8 * 60_000);
  state.claim.end = row.last;
  await vi.advanceTimersByTimeAsync(4 * 60_000);
  expect(state.outcome).toBe('open');
  expect(state.record.nembraPay?.claim).toBe(row.claim);
  balances[0] = 105;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(state).toMatchObject({ outcome: row.last, record: { nembraPay: { settled: expect.anything() } } });
});

describe('with another payment of the same amount', () => {
  const progress = { expectation: { refund: { ...money, chainId: '0x2' }, arrival: money } };
  const besideOf = (settled: boolean) =>
    ({
      id: '2',
      status: 'signed',
      time: 0,
      nembraPay: { progress, ...(settled && { settled: { end: 'arrival', time: Date.now() } }) },
    }) as unknown as TransactionMeta;

  it.each([
    { balances: [105], outcome: 'open' },
    { balances: [205], outcome: 'arrived' },
  ])('once that one has arrived, this one takes $balances and is $outcome', async ({ balances, outcome }) => {
    const state = follow('arrived', { balances, beside: besideOf(true) });
    await vi.advanceTimersByTimeAsync(3_000);
    expect(state.outcome).toBe(outcome);
  });

  it.each([
    { end: 'failed', outcome: 'failed' },
    { end: 'refunded', outcome: 'open' },
  ] as const)('while that one is open, a payment reported as $end waits to see whose money has come', async (row) => {
    const beside = besideOf(false);
    const state = follow(row.end, { balances: [105], beside });
    await vi.advanceTimersByTimeAsync(3_000);
    expect(state.outcome).toBe('open');
    beside.nembraPay = besideOf(true).nembraPay;
    await vi.advanceTimersByTimeAsync(3_000);
    expect(state.outcome).toBe(row.outcome);
  });
});
