/*
 * Checks how sent payments are followed until they are settled, with a stub in place of the
 * wallet's global `moxel` object. Each test answers requests from a table by method name, and a
 * method that is missing there gives undefined. The payments module keeps state between calls, so
 * the later tests reset the modules and import it again after the stub is in place.
 */
import { expect, it, vi } from 'vitest';
import { followPayments } from './payments';
import type { Chain, ChainAccount, Plan, SentTransaction } from './types';

it('reports the end of a payment again if the wallet was locked meanwhile', async () => {
  const record = { id: 'lost', status: 'submitted' };
  const sent = { id: 'lost', text: '', accountId: 'own', sentAt: 0, record } as unknown as SentTransaction;
  let stored: object = { sent: { lost: sent } };
  let lockCount = 0;
  const told = vi.fn();
  const answers: Record<string, (params: { newState: object; operation: string }) => unknown> = {
    moxel_manageState: ({ operation, newState }) => {
      // Only an update replaces the state. Other operations read it, so `stored` shows what the
      // code has written.
      if (operation === 'update') stored = newState;
      return stored;
    },
    moxel_getServices: () => ({ lockCount }),
    moxel_getClientStatus: () => ({ locked: false }),
    moxel_getBackgroundEvents: () => [],
    moxel_manageAccounts: told,
  };
  vi.stubGlobal('moxel', {
    request: async ({ method, params }: { method: string; params: never }) => answers[method]?.(params),
  });
  const fetchOutcome = vi.fn(async () => 'expired' as const);
  const chain = { fetchOutcome } as unknown as Chain;
  // Raises the lock count while the first outcome is being fetched, as if the wallet was locked in
  // the middle of the round. Later calls leave the count alone.
  fetchOutcome.mockImplementationOnce(async () => {
    lockCount += 1;
    return 'expired';
  });
  await followPayments(chain);
  // The payment must still be stored, or the next round could not report it again.
  expect(stored).toMatchObject({ sent: { lost: {} } });
  await followPayments(chain);
  expect(stored).toMatchObject({ sent: {} });
  // An empty object in `toMatchObject` matches any content, so the absence of the payment needs
  // its own check.
  expect(stored).not.toHaveProperty('sent.lost');
  expect(told).toHaveBeenCalledTimes(2);
  // Nothing is left to report, so the count of two must not rise.
  await followPayments(chain);
  expect(told).toHaveBeenCalledTimes(2);
});

it.each([
  { sent: 'just now', agoMs: 0, next: 'PT2S' },
  { sent: 'an hour ago', agoMs: 3_600_000, next: 'PT60S' },
  { sent: 'an hour ago by a clock that was then set back by two', agoMs: -3_600_000, next: 'PT60S' },
])('looks again after $next for a payment that was sent $sent', async ({ agoMs, next }) => {
  const record = { id: 'one', status: 'submitted' };
  // The negative age puts the time of sending an hour into the future. Such a payment must get the
  // long wait, not the short one of a new payment.
  const sent = { one: { id: 'one', text: '', accountId: 'own', sentAt: Date.now() - agoMs, record } };
  const schedule = vi.fn();
  const answers: Record<string, (params: object) => unknown> = {
    moxel_manageState: () => ({ sent }),
    moxel_getServices: () => ({ lockCount: 0 }),
    moxel_getClientStatus: () => ({ locked: false }),
    moxel_getBackgroundEvents: () => [],
    moxel_scheduleBackgroundEvent: schedule,
  };
  vi.stubGlobal('moxel', {
    request: async ({ method, params }: { method: string; params: never }) => answers[method]?.(params),
  });
  // The module keeps the state that it has read.
  vi.resetModules();
  const fresh = await import('./payments');
  await fresh.followPayments({ fetchOutcome: async () => 'pending' } as unknown as Chain);
  expect(schedule).toHaveBeenCalledWith(expect.objectContaining({ duration: next }));
});

it('makes an equal payment after the first one is settled, though the node still gives the block of that one', async () => {
  const answers: Record<string, () => unknown> = {
    moxel_getBackgroundEvents: () => [],
    moxel_getBip32Entropy: () => ({ privateKey: '0x01' }),
    moxel_getClientStatus: () => ({ locked: false }),
    moxel_getServices: () => ({ lockCount: 0 }),
    moxel_listEntropySources: () => [{ id: 'phrase' }],
  };
  vi.stubGlobal('moxel', { request: async ({ method }: { method: string }) => answers[method]?.() });
  vi.resetModules();
  const { followPayments, sendPlan } = await import('./payments');
  // The second payment is offered "block 1" again and must renew once more to reach "block 2". As
  // `sign` uses the block as the id, accepting the repeated block would give the id of the first
  // payment.
  const blocks = ['block 1', 'block 1', 'block 2'];
  const chain = {
    coin: { id: 'coin', symbol: 'COIN', decimals: 0 },
    getPath: () => [],
    renew: async (plan: Plan) => ({ ...plan, unsigned: blocks.shift() }),
    sign: async ({ unsigned }: Plan) => ({ id: unsigned, text: unsigned }),
    broadcast: async () => undefined,
    fetchOutcome: async () => 'confirmed',
  } as unknown as Chain;
  const account = { id: 'own', address: 'own', entropySource: 'phrase', groupIndex: 0, lockCount: 0 } as ChainAccount;
  const pay = () => sendPlan(chain, account, { unsigned: '', fee: 0n, sends: [] });
  expect(await pay()).toMatchObject({ id: 'block 1' });
  // Settles the first payment, so the second one meets a finished payment and not a pending one.
  await followPayments(chain);
  expect(await pay()).toMatchObject({ id: 'block 2' });
});
