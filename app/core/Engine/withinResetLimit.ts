import { withTimeLimit } from '@nembra/controller-host';

export const RESET_LIMIT_MS = 5000;

/**
 * Throws when a part of a reset does not finish in time, so that it cannot keep the keys from being erased. The part
 * itself goes on.
 */
export function withinResetLimit(erase: () => unknown): Promise<unknown> {
  return withTimeLimit((async () => erase())(), RESET_LIMIT_MS, () => {
    throw new Error(`Not erased within ${RESET_LIMIT_MS} ms`);
  });
}
