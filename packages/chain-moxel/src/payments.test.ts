import type { KeyringTransaction } from '@nembra/keyring-records';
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
  fetchOutcome.mockImplementationOnce(async () => {
    lockCount += 1;
    return 'expired';
  });
  await followPayments(chain);
  expect(stored).toMatchObject({ sent: { lost: {} } });
  await followPayments(chain);
  expect(stored).toMatchObject({ sent: {} });
  expect(stored).not.toHaveProperty('sent.lost');
  expect(told).toHaveBeenCalledTimes(2);
  await followPayments(chain);
  expect(told).toHaveBeenCalledTimes(2);
});

it.each([
  { sent: 'just now', agoMs: 0, next: 'PT2S' },
  { sent: 'an hour ago', agoMs: 3_600_000, next: 'PT60S' },
  { sent: 'an hour ago by a clock that was then set back by two', agoMs: -3_600_000, next: 'PT60S' },
])('looks again after $next for a payment that was sent $sent', async ({ agoMs, next }) => {
  const record = { id: 'one', status: 'submitted' };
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

it.each([
  { first: 'was on the chain before the question', history: ['turn 0'], id: 'turn 1' },
  { first: 'is not on the chain yet', history: [], id: 'turn 0' },
])('an equal payment from a second phone is transaction "$id" if that of the first $first', async ({ history, id }) => {
  const answers: Record<string, () => unknown> = {
    moxel_getBackgroundEvents: () => [],
    moxel_getBip32Entropy: () => ({ privateKey: '0x01' }),
    moxel_getServices: () => ({ lockCount: 0 }),
    moxel_listEntropySources: () => [{ id: 'phrase' }],
  };
  vi.stubGlobal('moxel', { request: async ({ method }: { method: string }) => answers[method]?.() });
  vi.resetModules();
  const { sendPlan, watchForPayment } = await import('./payments');
  const coin = { id: 'coin', symbol: 'COIN', decimals: 0 };
  const chain = {
    coin,
    getPath: () => [],
    fetchBalances: async () => new Map([[coin.id, 5n]]),
    fetchTransactions: async () => ({ data: history.map((one) => ({ id: one, status: 'confirmed', to: [] })) }),
    // Phones that sign within one span of blocks create the same transaction.
    renew: async (plan: Plan, turn: number) => ({ ...plan, unsigned: `turn ${turn}` }),
    sign: async ({ unsigned }: Plan) => ({ id: unsigned, text: unsigned }),
    broadcast: async () => undefined,
  } as unknown as Chain;
  const account = { id: 'own', address: 'own', entropySource: 'phrase', groupIndex: 0, lockCount: 0 } as ChainAccount;
  const plan = { unsigned: '', fee: 0n, sends: [{ asset: coin, amount: 1n, address: 'friend' }] } as unknown as Plan;
  const known = await watchForPayment(chain, account, plan)();
  expect(await sendPlan(chain, account, plan, undefined, known)).toMatchObject({ id });
});

it("tells the user once of another phone's trade, also while it waits for its block", async () => {
  vi.stubGlobal('moxel', { request: async () => undefined });
  vi.resetModules();
  const { isSoldElsewhere } = await import('./payments');
  const coin = { id: 'coin', symbol: 'COIN', decimals: 0 };
  const account = { id: 'own', address: 'own' } as ChainAccount;
  const asset = { fungible: true, type: coin.id, unit: coin.symbol, amount: '5' };
  const sellAfter = (...ids: string[]) => {
    const history = ids.map((id) => ({
      id,
      status: 'unconfirmed',
      timestamp: null,
      from: [{ address: 'own', asset }],
    }));
    const trade = { history: history as unknown as KeyringTransaction[], since: Date.now(), sold: { coin: '5' } };
    return isSoldElsewhere({ coin } as unknown as Chain, account, trade);
  };
  expect(await sellAfter('first')).toBe(true);
  expect(await sellAfter('first')).toBe(false);
  expect(await sellAfter('second', 'first')).toBe(true);
});

it("does not take this phone's own earlier payment for another phone's when the node lags", async () => {
  vi.stubGlobal('moxel', { request: async () => ({ signed: ['own'] }) });
  vi.resetModules();
  const { watchForPayment } = await import('./payments');
  const coin = { id: 'coin', symbol: 'COIN', decimals: 0 };
  const to = [{ address: 'friend', asset: { fungible: true, type: coin.id, unit: coin.symbol, amount: '1' } }];
  const plan = { unsigned: '', fee: 0n, sends: [{ asset: coin, amount: 1n, address: 'friend' }] } as unknown as Plan;
  const payWhileNodeCatchesUp = (id: string) => {
    const balances = [5n, 4n];
    const histories = [[], [{ id, status: 'confirmed', to }]];
    const chain = {
      coin,
      fetchBalances: async () => new Map([[coin.id, balances.shift()]]),
      fetchTransactions: async () => ({ data: histories.shift() }),
    } as unknown as Chain;
    return watchForPayment(chain, { id: 'own', address: 'own' } as ChainAccount, plan)();
  };
  await expect(payWhileNodeCatchesUp('own')).resolves.toEqual(['own']);
  await expect(payWhileNodeCatchesUp('of another phone')).rejects.toThrow('another device');
});
