import { withTimeLimit } from '@nembra/controller-host';
import { VornApiError } from '@nembra/vorn-protocol';

/** Rejects if a read takes too long. The read itself continues, and its late result is ignored. */
export async function withVornReadTimeout<Result>(read: () => Promise<Result>, timeoutMs = 15_000): Promise<Result> {
  return withTimeLimit(read(), timeoutMs, () => {
    throw new VornApiError('VORN read timed out');
  });
}
