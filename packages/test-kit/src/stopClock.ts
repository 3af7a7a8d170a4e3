import { afterEach, beforeEach, vi } from 'vitest';

/** Noon of an ordinary day, so that nothing depends on when or where the tests run. */
export const TEST_TIME = Date.UTC(2025, 5, 10, 12);

/** Stops the clock for every test of the file or block that calls it. */
export function stopClock(now: number = TEST_TIME) {
  beforeEach(() => {
    vi.useFakeTimers({ now });
  });
  afterEach(() => {
    vi.useRealTimers();
  });
  return {
    /** Lets time pass, running the timers that fall due and what awaits them. */
    async advance(milliseconds: number): Promise<void> {
      await vi.advanceTimersByTimeAsync(milliseconds);
    },
  };
}
