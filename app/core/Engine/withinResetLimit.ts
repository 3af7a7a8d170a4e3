import { withTimeLimit } from '@nembra/controller-host';

export const RESET_LIMIT_MS = 5000;

/** Fails for a part of a reset that does not end, so that it cannot keep the keys on the phone. The part itself goes on. */
export function withinResetLimit(erase: () => unknown): Promise<unknown> {
  return withTimeLimit((async () => erase())(), RESET_LIMIT_MS, () => {
    throw new Error(`Not erased within ${RESET_LIMIT_MS} ms`);
  });
}
