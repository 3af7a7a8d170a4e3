/*
 * Checks the lifetime of a cached balance by counting the calls to the provider, with a stopped
 * clock and a host reduced to what `getBalance` uses.
 */
import { stopClock, TEST_TIME } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { AccountReads } from './AccountReads';
import type { PredictHost } from './host';

const clock = stopClock();

it('reads the balance again after a second, also when the clock was set back', async () => {
  const getBalance = vi.fn(async () => 7);
  const state = { balances: {} };
  const reads = new AccountReads({
    state,
    update: (change: (draft: typeof state) => void) => change(state),
    messenger: { call: () => ({ blockTracker: { checkForLatestBlock: async () => '0x1' } }) },
    read: (_options: object, operation: (provider: object) => unknown) => operation({ chainId: 137, getBalance }),
  } as unknown as PredictHost);
  const read = () => reads.getBalance({ address: '0x1' });
  await read();
  // One millisecond short of the lifetime, so the cached balance still serves.
  await clock.advance(999);
  await read();
  expect(getBalance).toHaveBeenCalledTimes(1);
  await clock.advance(1);
  await read();
  expect(getBalance).toHaveBeenCalledTimes(2);
  // The cached entry now seems to come from an hour ahead and must not stay valid for that long.
  vi.setSystemTime(TEST_TIME - 3_600_000);
  await read();
  expect(getBalance).toHaveBeenCalledTimes(3);
});
