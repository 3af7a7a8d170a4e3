import type { MarketPriceUpdate } from '@nembra/predict-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createPriceHub } from './priceHub';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function playVenue() {
  const open = new Map<string, (updates: MarketPriceUpdate[]) => void>();
  const asked: string[] = [];
  const listen = createPriceHub((tokenIds, hear) => {
    const key = tokenIds.join();
    asked.push(key);
    open.set(key, hear);
    return () => void open.delete(key);
  });
  const tell = (tokenId: string, bestAsk: number) => {
    for (const [key, hear] of open) if (key.split(',').includes(tokenId)) hear([{ tokenId, bestBid: 0, bestAsk }]);
  };
  return { open, asked, listen, tell };
}

it('subscribes once for all cards that appear together, sends each its own prices, and unsubscribes after the last one', () => {
  const { open, asked, listen, tell } = playVenue();
  const [one, two] = [vi.fn(), vi.fn()];
  const leaveOne = listen(['a', 'b'], one);
  const leaveTwo = listen(['b', 'c'], two);
  vi.runAllTimers();
  expect(asked).toEqual(['a,b,c']);
  tell('a', 0.3);
  expect([one.mock.calls.length, two.mock.calls.length]).toEqual([1, 0]);
  tell('b', 0.4);
  expect([one.mock.calls.length, two.mock.calls.length]).toEqual([2, 1]);

  const late = vi.fn();
  const leaveLate = listen(['b'], late);
  expect(late).toHaveBeenCalledExactlyOnceWith([{ tokenId: 'b', bestBid: 0, bestAsk: 0.4 }]);
  leaveOne();
  leaveTwo();
  vi.runAllTimers();
  expect(open.size).toBe(1);
  leaveLate();
  vi.runAllTimers();
  expect(open.size).toBe(0);

  const again = vi.fn();
  listen(['b'], again);
  // An old price must not be shown as the current one.
  expect(again).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(asked.at(-1)).toBe('b');
});

it('keeps the connection open while one screen replaces another', () => {
  const { open, asked, listen } = playVenue();
  const leave = listen(['a'], vi.fn());
  vi.runAllTimers();
  leave();
  listen(['a'], vi.fn());
  vi.runAllTimers();
  expect([asked, open.size]).toEqual([['a'], 1]);
});
