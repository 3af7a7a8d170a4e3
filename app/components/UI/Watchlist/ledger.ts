import type { AssetsWatchlist } from '@nembra/authenticated-user-storage';
import { reactQueryService } from '~/core/ReactQueryService';
import { createAsyncBatcher } from './createAsyncBatcher';
import { syncPriceAlertsWatchlistMirror } from './mirror';
import { applyOperation, type WatchlistOperation } from './operations';
import { changeTokenWatchList, readFromTokenWatchList, tokenWatchlistQueryKeys } from './storage';

/** The list as the back end has it. */
let stored: AssetsWatchlist | undefined;
/** What the user has done since, in order. */
let pending: WatchlistOperation[] = [];
/** Counts the writes: a read that began before one tells of an older list. */
let writes = 0;

const batcher = createAsyncBatcher(async (operations: WatchlistOperation[]) => {
  try {
    let previous: readonly string[] = [];
    stored = await changeTokenWatchList((list) => {
      previous = list.assets;
      return operations.reduce(applyOperation, list);
    });
    writes += 1;
    void syncPriceAlertsWatchlistMirror(previous, stored.assets);
  } finally {
    pending = pending.filter((operation) => !operations.includes(operation));
    // Of a change that failed nothing stays.
    show();
  }
});

/** The list with all that the user has done to it, also what is still on its way. */
export async function readWatchlist(): Promise<AssetsWatchlist> {
  const before = writes;
  const read = await readFromTokenWatchList();
  if (before === writes || !stored) stored = read;
  return withPending(stored);
}

/** Shows the change at once. Fails when it could not be stored, and is then undone. */
export function changeWatchlist(operation: WatchlistOperation): Promise<void> {
  pending = [...pending, operation];
  show();
  return batcher.submit(operation);
}

const withPending = (list: AssetsWatchlist) => pending.reduce(applyOperation, list);

function show(): void {
  const { queryClient } = reactQueryService;
  // Erasing the wallet empties the cache, and the next one must not see the list of the last.
  if (!stored || !queryClient.getQueryData(tokenWatchlistQueryKeys.blob)) return;
  queryClient.setQueryData(tokenWatchlistQueryKeys.blob, withPending(stored));
}
