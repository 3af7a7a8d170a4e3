import { focusManager } from '@tanstack/query-core';
import type { Engine } from '../Engine';
import { followUser } from './followUser';

/**
 * Pauses the polling of screens while the user cannot see them. On a phone, the query library does not notice this
 * itself.
 */
export function restQueries(engine: Engine): void {
  followUser(engine, (isThere) => focusManager.setFocused(isThere));
}
