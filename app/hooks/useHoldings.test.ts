import { expect, it, vi } from 'vitest';
import type { AppStore, RootState } from '~/store/types';
import { ETH, POL, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { runHook } from '~/test/runHook';
import { useHoldings } from './useHoldings';

/** Runs the hook with states that follow each other, and tells whether the total has to wait in each. */
async function followReads(states: RootState[]): Promise<boolean[]> {
  let [state] = states;
  const listeners = new Set<() => void>();
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const hook = runHook(useHoldings, { getState: () => state, subscribe } as unknown as AppStore);
  const seen: boolean[] = [];
  for (const next of states) {
    state = next;
    for (const listener of listeners) listener();
    await vi.waitFor(() => hook.read());
    await new Promise((resolve) => setTimeout(resolve, 20));
    seen.push(hook.read().isFirstReading);
  }
  hook.stop();
  return seen;
}

const unread = {};
const [oneRead, bothRead] = [{ 'eip155:1': 'fresh' }, { 'eip155:1': 'fresh', 'eip155:137': 'fresh' }] as const;

it('a total waits for all networks while nothing is known of an account, and never for later reads', async () => {
  const first = [toAssetsState([], unread), toAssetsState([ETH], oneRead), toAssetsState([ETH, POL], bothRead)];
  const addsNetwork = stateWithAssets(toAssetsState([ETH, POL], bothRead), { enabled: ['0x1', '0x89', '0xa'] });
  expect(await followReads([...first.map((assets) => stateWithAssets(assets)), addsNetwork])).toEqual([
    true,
    true,
    false,
    false,
  ]);
  const later = [toAssetsState([ETH], unread), toAssetsState([ETH], oneRead)];
  expect(await followReads(later.map((assets) => stateWithAssets(assets)))).toEqual([false, false]);
});
