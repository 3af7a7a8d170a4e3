import { focusManager } from '@tanstack/query-core';
import { afterEach, expect, it, vi } from 'vitest';
import type { AppStore } from '~/store/types';
import { runHook } from '~/test/runHook';
import { useInterval } from './useInterval';

afterEach(() => {
  vi.useRealTimers();
  focusManager.setFocused(undefined);
});

it('pauses in the background, and runs once on return', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const call = vi.fn();
  const store = { getState: () => ({}), subscribe: () => () => {} } as unknown as AppStore;
  const screen = runHook(() => useInterval(call, { delay: 1000, immediate: true }), store);
  await vi.waitFor(() => expect(call).toHaveBeenCalledTimes(1));
  vi.advanceTimersByTime(2000);
  expect(call).toHaveBeenCalledTimes(3);
  focusManager.setFocused(false);
  vi.advanceTimersByTime(10_000);
  expect(call).toHaveBeenCalledTimes(3);
  focusManager.setFocused(true);
  expect(call).toHaveBeenCalledTimes(4);
  vi.advanceTimersByTime(1000);
  expect(call).toHaveBeenCalledTimes(5);
  screen.stop();
});
