import type { AssetsWatchlist } from '@nembra/authenticated-user-storage';
import { reactQueryService } from '~/core/ReactQueryService';
import { createAsyncBatcher } from './createAsyncBatcher';
import { syncPriceAlertsWatchlistMirror } from './mirror';
import { applyOperation, type WatchlistOperation } from './operations';
import { changeTokenWatchList, readFromTokenWatchList, tokenWatchlistQueryKeys } from './storage';

/** The list that the back end has stored. */
let stored: AssetsWatchlist | undefined;
/** The user's changes since then, in order. */
let pending: WatchlistOperation[] = [];
/** Number of writes. A read that began before the latest write returns an outdated list. */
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
    // Show the list without the changes that failed.
    show();
  }
});

/** The list with all of the user's changes, including those not stored yet. */
export async function readWatchlist(): Promise<AssetsWatchlist> {
  const before = writes;
  const read = await readFromTokenWatchList();
  if (before === writes || !stored) stored = read;
  return withPending(stored);
}

/** Shows the change at once. Throws and undoes it when it could not be stored. */
export function changeWatchlist(operation: WatchlistOperation): Promise<void> {
  pending = [...pending, operation];
  show();
  return batcher.submit(operation);
}

const withPending = (list: AssetsWatchlist) => pending.reduce(applyOperation, list);

function show(): void {
  const { queryClient } = reactQueryService;
  // Erasing the wallet clears the cache. The next wallet must not see this list.
  if (!stored || !queryClient.getQueryData(tokenWatchlistQueryKeys.blob)) return;
  queryClient.setQueryData(tokenWatchlistQueryKeys.blob, withPending(stored));
}
