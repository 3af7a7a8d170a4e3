/*
 * Checks the gateway search against a replaced fetch and a controlled clock.
 */
import { stopClock } from '@nembra/test-kit';
import { afterEach, expect, it, vi } from 'vitest';
import { findAvailableGateways } from './ipfsGateways';

const clock = stopClock();
afterEach(() => vi.unstubAllGlobals());

/**
 * Ends with a line break, which the search has to trim.
 */
const TEXT = 'Hello from IPFS Gateway Checker\n';
const after = (ms: number, text: string) => () => new Promise((resolve) => setTimeout(resolve, ms, text));

// With a limit of 1200 ms, the answer after 1300 ms is too late and 'Log in' is the wrong text, so
// the second and third gateways remain.
it.each([
  { texts: [after(1300, TEXT), after(1100, TEXT), after(0, TEXT), after(0, 'Log in')], keys: [1, 24] },
  { texts: Array(4).fill(() => Promise.reject(new Error('Broken off'))), keys: [] },
])('offers only the gateways whose complete answer is right and in time: $keys', async ({ texts, keys }) => {
  // The response arrives at once; only its body is slow.
  vi.stubGlobal('fetch', async () => ({ text: texts.shift() }));
  const found = findAvailableGateways({ isBrowser: false });
  await clock.advance(1200);
  expect((await found).map(({ key }) => key)).toEqual(keys);
});
