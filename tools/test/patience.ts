import { vi } from 'vitest';
import { WAIT_MS } from './timeouts';

// These two give up after one second by default, which no setting changes.
const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options) => waitFor(callback, withPatience(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withPatience(options));

function withPatience(options: Parameters<typeof waitFor>[1]) {
  return typeof options === 'number' ? options : { timeout: WAIT_MS, ...options };
}
