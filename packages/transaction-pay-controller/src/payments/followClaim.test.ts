import type { Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TransactionPayControllerMessenger } from '../types';
import { type Claim, followClaim } from './followClaim';

const account = '0x00000000000000000000000000000000000000a1';
const token = '0x00000000000000000000000000000000000000b1';
const stranger: Hex = `0x${'b'.repeat(64)}`;
const money = { account, chainId: '0x1', token, amount: '100', note: { balance: '5', block: '0x1' } } as const;

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** A payment whose provider says `end`, on a chain that shows the balance `balances` of one look after another. */
function follow(end: Claim['end'], { balances, hasNode = true }: { balances: number[]; hasNode?: boolean }) {
  const record = { id: '1' } as TransactionMeta;
  const request = async ({ method }: { method: string }) => {
    if (method === 'eth_getLogs') return [];
    if (method !== 'eth_call') return null;
    return `0x${(balances.length > 1 ? balances.shift()! : balances[0]!).toString(16)}`;
  };
  const answers: Record<string, (...args: never[]) => unknown> = {
    'NetworkController:findNetworkClientIdByChainId': () => {
      if (!hasNode) throw new Error('The network is not known');
    },
    'NetworkController:getNetworkClientById': () => ({ provider: { request } }),
    'TransactionController:getState': () => ({ transactions: [record] }),
    'TransactionController:updateTransaction': (changed: TransactionMeta) => Object.assign(record, changed),
  };
  const messenger = {
    call: (action: string, ...args: never[]) => answers[action]!(...args),
  } as unknown as TransactionPayControllerMessenger;
  const claim = { end, message: 'By its word', hash: stranger, hashes: [stranger] } as const;
  const followed = followClaim({
    ask: async () => claim,
    expectation: { arrival: money, refund: money },
    intervalMs: 1000,
    messenger,
    signal: new AbortController().signal,
    transactionId: '1',
  });
  const state = { record, outcome: 'open' as unknown };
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
