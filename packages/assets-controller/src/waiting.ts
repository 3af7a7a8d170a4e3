import { RequestTimeoutError, withTimeLimit } from '@nembra/controller-host';

/** Rejects when the work has not settled in time. The work continues, and its result is ignored. */
export async function fetchWithTimeout<Result>(work: Promise<Result>, timeoutMs: number): Promise<Result> {
  return withTimeLimit(work, timeoutMs, () => {
    throw new RequestTimeoutError(`No answer within ${timeoutMs} ms`);
  });
}

/** Waits for the work to settle, but not longer than the given time. */
export async function waitAtMost(work: Promise<unknown>, timeMs: number): Promise<void> {
  await fetchWithTimeout(work, timeMs).catch(() => {});
}
