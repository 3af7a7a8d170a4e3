import { withTimeLimit } from '@nembra/controller-host';
import { VornApiError } from '@nembra/vorn-protocol';

/** Gives up on a read after a time. The read itself goes on, and its late result is dropped. */
export async function withVornReadTimeout<Result>(read: () => Promise<Result>, timeoutMs = 15_000): Promise<Result> {
  return withTimeLimit(read(), timeoutMs, () => {
    throw new VornApiError('VORN read timed out');
  });
}
