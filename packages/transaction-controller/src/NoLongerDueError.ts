/**
 * `paid`: another device has paid it. `ended`: the request has expired or was withdrawn. `changed`: the payment would
 * now pay for something else than the user has seen. `would_fail`: the chain would revert it by now.
 */
export type LapseReason = 'paid' | 'ended' | 'changed' | 'would_fail';

/** A payment stopped being due before it was signed. Nothing was sent, and no fee was paid. */
export class NoLongerDueError extends Error {
  override readonly name = 'NoLongerDueError';

  constructor(readonly code: LapseReason) {
    super(`The payment is no longer due: ${code}`);
  }
}
