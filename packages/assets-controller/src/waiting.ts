import { RequestTimeoutError, withTimeLimit } from '@nembra/controller-host';

/** Fails when the work has not settled in time. The work itself goes on unheard. */
export async function fetchWithTimeout<Result>(work: Promise<Result>, timeoutMs: number): Promise<Result> {
  return withTimeLimit(work, timeoutMs, () => {
    throw new RequestTimeoutError(`No answer within ${timeoutMs} ms`);
  });
}

/** Gives the work a moment to end, however it ends. */
export async function waitAtMost(work: Promise<unknown>, timeMs: number): Promise<void> {
  await fetchWithTimeout(work, timeMs).catch(() => {});
}
