/*
 * Wraps the browser's own timer, and the function that `start` returns clears it.
 */
import type { BackgroundTimer } from './types';

export type { BackgroundTimer } from './types';

export const backgroundTimer: BackgroundTimer = {
  start(milliseconds, callback) {
    const timer = setTimeout(callback, milliseconds);
    return () => clearTimeout(timer);
  },
};
