import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import { TestRootMessenger } from '@nembra/test-kit';
import { environmentManager, QueryObserver } from '@tanstack/query-core';
import { afterEach, expect, it, vi } from 'vitest';
import { createUIQueryClient } from '~/core/ReactQueryService';
import { simulatedPhone } from '~/platform/simulated-phone';
import type { Engine } from '../Engine';
import { restQueries } from './restQueries';

const EVERY_MS = 1000;

afterEach(() => {
  vi.useRealTimers();
  simulatedPhone.restoreDefaults();
});

it('polls only while the user can see the wallet, and at once when they are back', async () => {
  vi.useFakeTimers();
  // In Node, the query library assumes that it runs on a server, where it repeats nothing.
  environmentManager.setIsServer(() => false);
  const root = new TestRootMessenger<never, KeyringControllerEvents>();
  restQueries({ controllerMessenger: root, onDestroy: () => {} } as unknown as Engine);
  const client = createUIQueryClient([], { call: vi.fn() });
  client.mount();
  const ask = vi.fn(async () => 'a price');
  const observer = new QueryObserver(client, { queryKey: ['price'], queryFn: ask, refetchInterval: EVERY_MS });
  const leave = observer.subscribe(() => {});
  const countIn = async (ms: number) => {
    ask.mockClear();
    await vi.advanceTimersByTimeAsync(ms);
    return ask.mock.calls.length;
  };
  expect(await countIn(3 * EVERY_MS + 1)).toBeGreaterThan(2);

  const absences = [
    [() => simulatedPhone.set({ appPhase: 'background' }), () => simulatedPhone.set({ appPhase: 'active' })],
    [() => root.publishAs('KeyringController:lock'), () => root.publishAs('KeyringController:unlock')],
  ] as const;
  for (const [goAway, comeBack] of absences) {
    goAway();
    expect(await countIn(10 * EVERY_MS)).toBe(0);
    comeBack();
    expect(await countIn(1)).toBe(1);
  }
  leave();
  client.unmount();
});
