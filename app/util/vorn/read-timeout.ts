import { VornApiError } from '@nembra/vorn-protocol';

/** Gives up on a read after a time. The read itself goes on, and its late result is dropped. */
export async function withVornReadTimeout<Result>(read: () => Promise<Result>, timeoutMs = 15_000): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    return await Promise.race([
      read(),
      new Promise<never>((_, reject) => {
        timer = setTimeout(() => reject(new VornApiError('VORN read timed out')), timeoutMs);
      }),
    ]);
  } finally {
    clearTimeout(timer);
  }
}
