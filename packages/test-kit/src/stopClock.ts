import { afterEach, beforeEach, vi } from 'vitest';

/** A fixed time at noon, so that no test depends on when or where it runs. */
export const TEST_TIME = Date.UTC(2025, 5, 10, 12);

/** Stops the clock for every test of the calling file or block. */
export function stopClock(now: number = TEST_TIME) {
  beforeEach(() => {
    vi.useFakeTimers({ now });
  });
  afterEach(() => {
    vi.useRealTimers();
  });
  return {
    /** Advances the time, and runs the timers that become due. */
    async advance(milliseconds: number): Promise<void> {
      await vi.advanceTimersByTimeAsync(milliseconds);
    },
  };
}
