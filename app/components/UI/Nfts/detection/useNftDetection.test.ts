import { expect, it, onTestFinished, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { isNftFetchingProgressSelector } from '~/selectors/collectibles';
import { createStore } from '~/store/createStore';
import { runHook } from '~/test/runHook';
import { useNftDetection } from './useNftDetection';

it("keeps searching for the current account when the previous account's search ends", async () => {
  const ends: (() => void)[] = [];
  const detectNfts = () => new Promise<void>((resolve) => ends.push(resolve));
  EngineHolder.hold({ context: { NftDetectionController: { isEnabled: true, detectNfts } } } as never);
  onTestFinished(() => EngineHolder.hold(undefined));
  const store = createStore();
  const page = runHook(useNftDetection, store);
  onTestFinished(() => page.stop());
  const { detectNfts: search } = await vi.waitFor(() => page.read());
  const isSearching = () => isNftFetchingProgressSelector(store.getState());
  const [before, shown] = [search(), search()];
  ends[0]?.();
  await before;
  expect(isSearching()).toBe(true);
  ends[1]?.();
  await shown;
  expect(isSearching()).toBe(false);
});
