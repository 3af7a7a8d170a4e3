/*
 * Checks how a deposit wallet batch is followed to its end and how batches of one wallet take
 * turns. For the first part, `play` fakes both the relayer, through fetch, and the node, through
 * the platform; the node's clock moves with each block it reads, not with real time. The turn
 * tests use fake timers instead, and share the module's map of turns, so each must leave the turn
 * free.
 */
import type { Hex } from '@nembra/primitives';
import { afterEach, expect, it, vi } from 'vitest';
import { followDepositWalletBatch, withWalletTurn } from './depositWallet';
import { setPolymarketPlatform } from './platform';

const expiresAt = 1_000;
/**
 * Without a nonce, the batch never counts as overtaken; tests that depend on it add one.
 */
const mark = { wallet: `0x${'11'.repeat(20)}`, mark: `0x${'ab'.repeat(32)}`, fromBlock: '0x1', expiresAt } as const;
/**
 * It has the 66 characters of a real transaction hash, since readRelayerTransaction drops shorter
 * ones.
 */
const named: Hex = `0x${'cd'.repeat(32)}`;

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

type Played = {
  state: string;
  input: Hex;
  /** Without one, the transaction is in no block yet. */
  status?: Hex;
  /** How long after its deadline the batch is found, in seconds. */
  arrivesAfter?: number;
  isSent?: boolean;
  findsLogs?: boolean;
  nonce?: Hex;
};

/** Plays a relayer that names a transaction, and a node whose time passes with each block. Its logs come late. */
function play({ state, input, status, arrivesAfter = Infinity, isSent = true, findsLogs = true, nonce }: Played) {
  vi.stubGlobal('fetch', async () => Response.json({ state, transactionHash: isSent ? named : '' }));
  // The first block read has the time 1000, the deadline itself. A round of
  // followDepositWalletBatch reads at least two blocks, so rounds start at 1000, 1200, 1400 and so
  // on if the relayer check reads none.
  let timestamp: number = expiresAt - 100;
  const answers: Record<string, () => unknown> = {
    eth_getBlockByNumber: () => {
      timestamp += 100;
      return { number: '0x2', timestamp: `0x${timestamp.toString(16)}` };
    },
    eth_getLogs: () => {
      if (!findsLogs) throw new Error('The method is not supported');
      // With `arrivesAfter: 200` the logs stay empty up to the time 1200 and show the batch at
      // 1300. Infinity means never.
      return timestamp > expiresAt + arrivesAfter ? [{ transactionHash: named }] : [];
    },
    // The input decides whether the transaction counts as the batch, since hasBatch looks for the
    // mark in it.
    eth_getTransactionByHash: () => ({ input }),
    eth_getTransactionReceipt: () => (status ? { status } : null),
    eth_call: () => nonce,
  };
  setPolymarketPlatform({
    endpoints: { CLOB_RELAYER: 'https://relayer.example' } as never,
    isAllowed: () => true,
    reportError: () => undefined,
    builderCode: '0x',
    askPolygon: async (method) => answers[method]?.(),
  });
}

it('finds a batch that arrives after the relayer has called it failed', async () => {
  // The second round starts at 1200 and searches at 1300, where the batch appears. The relayer's
  // failed state must not end the wait before that.
  play({ state: 'STATE_FAILED', input: mark.mark, status: '0x1', arrivesAfter: 200 });
  await expect(followDepositWalletBatch(mark, 'one')).resolves.toBe(named);
});

it('waits for a batch that is still on its way long after its deadline', async () => {
  // The batch is found at 2100, in the sixth round. Until then the relayer's state and the unused
  // nonce (7 is not above 7) keep the wait open.
  play({ state: 'STATE_EXECUTED', input: mark.mark, arrivesAfter: 1000, nonce: '0x7' });
  await expect(followDepositWalletBatch({ ...mark, nonce: '7' }, 'one')).resolves.toBe(named);
});

it.each([
  { what: 'knows of a block that the node does not know yet', state: 'STATE_MINED', isSent: false, refusals: 0 },
  { what: 'is asked too often in between', state: 'STATE_EXECUTED', isSent: true, refusals: 1 },
])('waits for a batch after its deadline when the relayer $what', async ({ refusals, ...played }) => {
  // The second round, at 1200, is past 1000 + 120 and may start the count towards giving up. The
  // count needs more than another 120 seconds, so the third round still searches, at 1500, and
  // finds the batch.
  play({ ...played, input: mark.mark, arrivesAfter: 350, nonce: '0x7' });
  const answer = globalThis.fetch;
  let asked = 0;
  vi.stubGlobal('fetch', async (url: string) =>
    // The first question comes before the deadline.
    ++asked > 1 && asked <= 1 + refusals ? new Response('', { status: 429 }) : answer(url),
  );
  await expect(followDepositWalletBatch({ ...mark, nonce: '7' }, 'one')).resolves.toBe(named);
});

it('gives up a batch whose nonce another one has used, whatever the relayer says', async () => {
  // The nonce 8 is above 7, so the batch is overtaken from 1200 on. At 1400, more than 120 seconds
  // later, the wait ends although the relayer still reports it as under way.
  play({ state: 'STATE_EXECUTED', input: mark.mark, nonce: '0x8' });
  await expect(followDepositWalletBatch({ ...mark, nonce: '7' }, 'one')).rejects.toThrow('never');
});

it('finds a batch by the relayer’s word where the node finds no logs', async () => {
  play({ state: 'STATE_CONFIRMED', input: mark.mark, status: '0x1' });
  await expect(followDepositWalletBatch(mark, 'one')).resolves.toBe(named);
});

it.each([
  { what: 'has failed on the chain', input: mark.mark, status: '0x0', reason: 'has failed' },
  { what: 'is only claimed to be in another transaction', input: '0x12', status: '0x1', reason: 'never' },
] as const)('rejects when the batch $what', async ({ input, status, reason }) => {
  // A receipt of '0x0' rejects in the first round. The input '0x12' lacks the mark, so that
  // transaction is ignored and the wait runs out.
  play({ state: 'STATE_CONFIRMED', input, status });
  await expect(followDepositWalletBatch(mark, 'one')).rejects.toThrow(reason);
});

it.each([
  { what: 'at once when it was never sent', isSent: false },
  { what: 'in the end when the node cannot search logs', findsLogs: false },
])('believes the relayer that a batch has failed $what', async (played) => {
  // Without a hash, the failed state is final at once. With a foreign transaction, it counts after
  // the time 1120, which the relayer check reaches by reading a third block, at 1200.
  play({ state: 'STATE_INVALID', input: '0x12', status: '0x1', ...played });
  await expect(followDepositWalletBatch(mark, 'one')).rejects.toThrow('STATE_INVALID');
});

it('gives up a batch that waits too long for an earlier one, and runs the next one', async () => {
  vi.useFakeTimers();
  let end = () => {};
  // `named` merely serves as the key of the turn here. The first run holds it until `end` is
  // called.
  const first = withWalletTurn(named, () => new Promise<void>((resolve) => (end = resolve)));
  const payOut = vi.fn(async () => 'paid');
  // The expectation is attached before the clock moves, so the rejection does not go unhandled.
  const second = expect(withWalletTurn(named, payOut)).rejects.toThrow('still under way');
  await vi.advanceTimersByTimeAsync(60_000);
  await second;
  end();
  await first;
  expect(payOut).not.toHaveBeenCalled();
  // This passes only if the second call, which gave up, hands back the turn that it receives late.
  await expect(withWalletTurn(named, payOut)).resolves.toBe('paid');
  expect(payOut).toHaveBeenCalledOnce();
});

it('lets others run once a payout that is still on its way is past its deadline', async () => {
  vi.useFakeTimers();
  let arrive = (_: Hex) => {};
  const payout = withWalletTurn(named, () => new Promise<Hex>((resolve) => (arrive = resolve)));
  // A turn lasts at most (600 + 120) seconds, or 720_000 ms. The next batch starts waiting at
  // 670_000 and gets its turn after 50 seconds, within its patience of 60.
  await vi.advanceTimersByTimeAsync(670_000);
  const next = withWalletTurn(named, async () => 'paid');
  await vi.advanceTimersByTimeAsync(60_000);
  await expect(next).resolves.toBe('paid');
  // Losing the turn does not cancel the payout, whose caller still gets the hash.
  arrive(named);
  await expect(payout).resolves.toBe(named);
});
