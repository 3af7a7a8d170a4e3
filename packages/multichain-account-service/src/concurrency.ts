import { withTimeLimit } from '@nembra/controller-host';
import { TimeoutError } from './errors';

export type Limit = <Result>(work: () => Promise<Result>) => Promise<Result>;

/** Limits the number of concurrent tasks; the others wait in order. */
export function createLimit(maxConcurrency: number): Limit {
  const waiting: (() => void)[] = [];
  let running = 0;
  return async (work) => {
    if (running >= maxConcurrency) await new Promise<void>((resolve) => waiting.push(resolve));
    else running += 1;
    try {
      return await work();
    } finally {
      // The place goes directly to the next task, so that no new one can take it.
      const next = waiting.shift();
      if (next) next();
      else running -= 1;
    }
  };
}

/** Throws a `TimeoutError` when the work takes too long. The work continues, and its result is ignored. */
export async function withTimeout<Result>(work: () => Promise<Result>, timeoutMs: number): Promise<Result> {
  return withTimeLimit(work(), timeoutMs, () => {
    throw new TimeoutError(`Timed out after ${timeoutMs} ms`);
  });
}
