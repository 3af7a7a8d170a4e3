import type { controlWorld } from 'local-world';

const TICK_MS = 100;

/** Changes this many prices per second at a stand-in with a crowd of markets. Returns a function that stops it. */
export function moveCrowd(
  control: ReturnType<typeof controlWorld>,
  { of, updatesASecond }: { of: 'hyperliquid' | 'polymarket'; updatesASecond: number },
): () => Promise<void> {
  let last: Promise<unknown> = Promise.resolve();
  const count = (updatesASecond * TICK_MS) / 1_000;
  const timer = setInterval(() => {
    last = control.run(of, 'stir', { count });
  }, TICK_MS);
  return async () => {
    clearInterval(timer);
    await last;
  };
}
