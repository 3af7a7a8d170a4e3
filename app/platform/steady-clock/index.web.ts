/*
 * Reads the browser's monotonic clock, which ignores changes to the system time.
 */
import type { SteadyClock } from './types';

export type { SteadyClock } from './types';

export const steadyClock: SteadyClock = {
  now: () => performance.now(),
};
