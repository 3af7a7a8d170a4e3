import type { ActivityItem, ActivityStatus } from '@nembra/activity-formatting';
import type { NembraPay } from '@nembra/transaction-controller';
import { expect, it, vi } from 'vitest';
import type { AppStore } from '~/store/types';
import { runHook } from '~/test/runHook';
import { useActivityPayFiat } from './usePayMetadata';

it.each<{ case: string; status?: ActivityStatus; pay: NembraPay; isTold: boolean }>([
  { case: 'a deposit from another chain', pay: { totalFiat: '100.2', networkFeeFiat: '0.1' }, isTold: true },
  { case: 'one in the same token', pay: { totalFiat: '0', networkFeeFiat: '0', bridgeFeeFiat: '0' }, isTold: false },
  { case: 'one that has failed unsent', status: 'failed', pay: { totalFiat: '100.2' }, isTold: false },
])('reads what $case has cost from its quote: $isTold', async ({ pay, status = 'success', isTold }) => {
  const raw = { type: 'localTransaction', data: { primaryTransaction: { nembraPay: pay } } };
  const item = { chainId: 'eip155:1', status, raw } as unknown as ActivityItem;
  const store = { getState: () => ({}), subscribe: () => () => {} } as unknown as AppStore;
  const hook = runHook(() => useActivityPayFiat(item), store);
  await vi.waitFor(() => expect(hook.read()).toBe(isTold ? pay : undefined));
  hook.stop();
});
