import { ASSETS_WATCHLIST_MAX_ASSETS, type AssetsWatchlist } from '@nembra/authenticated-user-storage';
import { expect, it, onTestFinished, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { createAsyncBatcher } from './createAsyncBatcher';
import { changeWatchlist, readWatchlist } from './ledger';
import { applyOperation, type WatchlistOperation } from './operations';
import { tokenWatchlistQueryKeys } from './storage';

const list = (assets: string[]): AssetsWatchlist => ({ assets, version: 1 });

it.each<{ assets: string[]; operation: WatchlistOperation; becomes: string[] }>([
  { assets: ['a'], operation: { type: 'add', assetIds: ['A', 'b'] }, becomes: ['a', 'b'] },
  { assets: ['a', 'b'], operation: { type: 'remove', assetIds: ['B'] }, becomes: ['a'] },
  // Meanwhile another phone has added c and removed a.
  { assets: ['b', 'c', 'd'], operation: { type: 'order', assetIds: ['D', 'a', 'b'] }, becomes: ['d', 'b', 'c'] },
])('$operation.type leaves $becomes', ({ assets, operation, becomes }) => {
  expect(applyOperation(list(assets), operation).assets).toEqual(becomes);
});

it('keeps all stored tokens when a new one does not fit', () => {
  const full = Array.from({ length: ASSETS_WATCHLIST_MAX_ASSETS + 2 }, (_, index) => `token ${index}`);
  expect(applyOperation(list(full), { type: 'add', assetIds: ['new'] }).assets).toEqual(full);
});

it("never shows one wallet's list to the next wallet", async () => {
  const { queryClient } = reactQueryService;
  onTestFinished(() => EngineHolder.hold(undefined));
  let backEnd = list(['old']);
  const call = async (_action: string, change?: (stored: AssetsWatchlist) => AssetsWatchlist) => {
    if (change) backEnd = change(backEnd);
    return backEnd;
  };
  EngineHolder.hold({ controllerMessenger: { call } } as never);
  queryClient.setQueryData(tokenWatchlistQueryKeys.blob, await readWatchlist());

  queryClient.clear();
  backEnd = list([]);
  const change = changeWatchlist({ type: 'add', assetIds: ['new'] });
  expect(queryClient.getQueryData(tokenWatchlistQueryKeys.blob)).toBeUndefined();
  await change;
  expect(backEnd.assets).toEqual(['new']);
});

it('runs batches one after the other, and continues after a failed one', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const running = vi.fn();
  const worker = vi.fn(async (items: number[]) => {
    running();
    expect(running).toHaveBeenCalledTimes(1);
    await new Promise((resolve) => setTimeout(resolve, 500));
    running.mockClear();
    if (items.includes(3)) throw new Error('no');
  });
  const batcher = createAsyncBatcher(worker);
  const settled = Promise.allSettled([1, 2, 3].map((item) => batcher.submit(item)));
  await vi.advanceTimersByTimeAsync(300);
  const next = batcher.submit(4);
  void batcher.flush();
  await vi.advanceTimersByTimeAsync(1500);
  expect((await settled).map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected']);
  await next;
  expect(worker.mock.calls).toEqual([[[1, 2, 3]], [[4]]]);
});
