import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createPaymentId, isIdUsed, takeTurn } from './paymentIds';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const account = `0x${'a1'.repeat(20)}` as const;
const contract = `0x${'c1'.repeat(20)}` as const;

it('gives each of several equal payments of one phone its own id, and an unused id again after its end', async () => {
  const used = new Set<string>();
  const getMark = (turn: number) => createPaymentId({ account, chainId: '0x1', purpose: 'five for Maya' }, turn);
  const pay = (now: number) =>
    takeTurn({ expiresAt: now + 180, getMark, isUsed: async (id) => used.has(id), now, transactions: [] });
  // Two at once, and one more while both are under way.
  expect((await Promise.all([pay(1_000), pay(1_000)])).sort()).toEqual([0, 1]);
  expect(await pay(1_010)).toBe(2);
  // Only the first one was sent. The others have expired.
  used.add(getMark(0));
  expect(await pay(1_300)).toBe(1);
});

it('asks again when a node does not have the newest block yet', async () => {
  const request = vi
    .fn()
    .mockRejectedValueOnce(new Error('header not found'))
    .mockResolvedValue(`0x${'1'.padStart(64, '0')}`);
  const state = {
    account,
    block: '0x10',
    environment: { DelegationManager: contract, caveatEnforcers: { IdEnforcer: contract } },
    messenger: { call: () => ({ provider: { request } }) },
    networkClientId: 'mainnet',
  };
  const isUsed = isIdUsed('0x1', state as never);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(await isUsed).toBe(true);
  // A newer block could already contain the payment of another phone.
  expect(request.mock.calls.map(([{ params }]) => params[1])).toEqual(['0x10', '0x10']);
});
