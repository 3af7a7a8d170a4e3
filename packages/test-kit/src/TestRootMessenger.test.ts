import type { ActionsOf, EventsOf } from '@nembra/controller-host';
import { expect, it, vi } from 'vitest';
import { stopClock, TestRootMessenger } from './index';

const clock = stopClock();

it('simulates the neighbours of a client', async () => {
  const root = new TestRootMessenger<
    ActionsOf<'Rates', { find(symbol: string): number }>,
    EventsOf<'Rates', { changed: [symbol: string] }>
  >();
  root.answer({ 'Rates:find': () => 1 });
  root.answer({ 'Rates:find': (symbol) => symbol.length });
  const client = root.createChild('Client', { actions: ['Rates:find'] });
  expect(client.call('Rates:find', 'ETH')).toBe(3);
  expect(() => client.subscribe('Rates:changed', vi.fn())).toThrow('Client may not use');

  const heard = vi.fn();
  root.subscribe('Rates:changed', heard);
  setTimeout(() => root.publishAs('Rates:changed', 'ETH'), 1_000);
  await clock.advance(1_000);
  expect(heard).toHaveBeenCalledExactlyOnceWith('ETH');
});
