/** How long a test waits for one thing. Only a failing test waits it out, so it can be long enough for a busy machine. */
export const WAIT_MS = 30_000;

export const timeouts = { testTimeout: 120_000, hookTimeout: 120_000, expect: { poll: { timeout: WAIT_MS } } };
