import { focusManager } from '@tanstack/query-core';
import type { Engine } from '../Engine';
import { followUser } from './followUser';

/** What screens ask for again and again rests while nobody can see them. A phone doesn't tell the queries by itself. */
export function restQueries(engine: Engine): void {
  followUser(engine, (isThere) => focusManager.setFocused(isThere));
}
