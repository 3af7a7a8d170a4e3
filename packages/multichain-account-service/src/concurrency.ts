import { withTimeLimit } from '@nembra/controller-host';
import { TimeoutError } from './errors';

export type Limit = <Result>(work: () => Promise<Result>) => Promise<Result>;

/** Runs at most so many pieces of work at a time, the others in the order in which they came. */
export function createLimit(maxConcurrency: number): Limit {
  const waiting: (() => void)[] = [];
  let running = 0;
  return async (work) => {
    if (running >= maxConcurrency) await new Promise<void>((resolve) => waiting.push(resolve));
    else running += 1;
    try {
      return await work();
    } finally {
      // The place passes straight to the next in line, so that nobody can slip in between.
      const next = waiting.shift();
      if (next) next();
      else running -= 1;
    }
  };
}

/** Fails with a `TimeoutError` when the work takes too long. The work itself goes on unheard. */
export async function withTimeout<Result>(work: () => Promise<Result>, timeoutMs: number): Promise<Result> {
  return withTimeLimit(work(), timeoutMs, () => {
    throw new TimeoutError(`Timed out after ${timeoutMs} ms`);
  });
}
