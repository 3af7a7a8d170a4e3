import { RequestTimeoutError } from '@nembra/controller-host';

/** Fails when the work has not settled in time. The work itself goes on unheard. */
export async function fetchWithTimeout<Result>(work: Promise<Result>, timeoutMs: number): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeOut = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new RequestTimeoutError(`No answer within ${timeoutMs} ms`)), timeoutMs);
  });
  try {
    return await Promise.race([work, timeOut]);
  } finally {
    clearTimeout(timer);
  }
}

/** Gives the work a moment to end, however it ends. */
export async function waitAtMost(work: Promise<unknown>, timeMs: number): Promise<void> {
  await fetchWithTimeout(work, timeMs).catch(() => {});
}
