declare global {
  interface ImportMeta {
    readonly env: Record<string, string | undefined>;
  }
}

/**
 * How many minutes the phones' clocks are fast in screen tests and flows, or slow below zero. What pays, signs or promises
 * must pass with 20 and -20: `VITE_PHONE_CLOCK_FAST_MINUTES=-20 npm test -- flows/card`.
 */
export const CLOCK_FAST_MS = Number(import.meta.env.VITE_PHONE_CLOCK_FAST_MINUTES ?? 0) * 60_000;

/** Runs in a page, before any other script, and so refers to nothing outside itself. */
export function moveClock(fastMs: number): void {
  const Right = Date;
  const readNow = Right.now.bind(Right);
  // A test that replaces `Date.now` replaces it here, behind the proxy. Its own clock may still call the old function.
  Right.now = () => readNow() + fastMs;
  globalThis.Date = new Proxy(Right, {
    construct: (_target, parts) => (parts.length > 0 ? Reflect.construct(Right, parts) : new Right(Date.now())),
  });
}
