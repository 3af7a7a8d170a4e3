/**
 * `paid`: it was paid from another device. `doubtful`: another device has paid something that may have been this, and the
 * user decides whether to ask again. `ended`: what it was for has run out or was called off. `changed`: it would now pay
 * for something else than the user has seen. `would_fail`: the chain would refuse it by now.
 */
export type LapseReason = 'paid' | 'doubtful' | 'ended' | 'changed' | 'would_fail';

/** The reason of a payment went away before it was signed. Nothing has left, and no fee was paid. */
export class NoLongerDueError extends Error {
  override readonly name = 'NoLongerDueError';

  constructor(readonly code: LapseReason) {
    super(`The payment is no longer due: ${code}`);
  }
}
