/*
 * Drives the one shared manager with a fake WebSocket and fake timers, so that messages, lost
 * connections and waiting times are played without a network. A fake socket joins `sockets` when
 * it is created, and `tell` speaks through the newest one. The list is not emptied between tests,
 * so sockets are counted as a difference.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setPolymarketPlatform } from './platform';
import { WebSocketManager } from './WebSocketManager';

const sockets: PlayedSocket[] = [];

class PlayedSocket {
  static readonly OPEN = 1;
  static readonly CONNECTING = 0;
  /**
   * Open from the start, and `onopen` is not fired, so a reconnect does not reset the count of
   * attempts.
   */
  readyState = 1;
  onmessage: ((message: { data: string }) => void) | undefined;
  onclose: (() => void) | undefined;
  constructor() {
    sockets.push(this);
  }
  send(): void {}
  close(): void {
    this.readyState = 3;
  }
}
const tell = (message: unknown) => sockets.at(-1)!.onmessage?.({ data: JSON.stringify(message) });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', PlayedSocket);
  setPolymarketPlatform({ endpoints: {} as never, isAllowed: () => true, reportError: vi.fn(), askPolygon: vi.fn() });
});
afterEach(() => {
  // The manager outlives the test, and its timers must be cleared while the fake clock is still
  // installed.
  WebSocketManager.getInstance().cleanup();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("still reports a coin's prices after a message with a time far in the future", () => {
  const onPrice = vi.fn();
  WebSocketManager.getInstance().subscribeToCryptoPrices(['BTC'], onPrice);
  const now = Date.now();
  for (const [timestamp, value] of [
    [now * 9, 1],
    [now, 60_000],
    [now - 5, 7],
  ]) {
    tell({ topic: 'crypto_prices_chainlink', payload: { symbol: 'btc/usd', timestamp, value } });
    vi.advanceTimersByTime(300);
  }
  // The price 60_000 passes because its time is more than a minute behind the first; 7 is only 5
  // ms late and is dropped.
  expect(onPrice.mock.calls.map(([{ price }]) => price)).toEqual([1, 60_000]);
});

it('reports many prices at most four times a second, and drops impossible ones', () => {
  const onPrices = vi.fn();
  WebSocketManager.getInstance().subscribeToMarketPrices(['7'], onPrices);
  const asks = [
    { price: '-1', size: '5' },
    { price: '0.41', size: '5' },
    { price: '40', size: '5' },
  ];
  for (let count = 0; count < 1000; count++) {
    tell({ event_type: 'book', asset_id: '7', bids: [{ price: '9', size: '1' }], asks });
    tell({ event_type: 'book', asset_id: `${count}${count}`, bids: [], asks });
    vi.advanceTimersByTime(1);
  }
  // Flushes can fall at 0, 250, 500, 750 and 1000 ms.
  expect(onPrices.mock.calls.length).toBeLessThanOrEqual(5);
  expect(onPrices.mock.lastCall?.[0]).toEqual([{ tokenId: '7', price: undefined, bestBid: 0, bestAsk: 0.41 }]);
});

it('gives a new listener all attempts, also after the connection was given up for the previous one', () => {
  const countTries = () => {
    const before = sockets.length;
    const end = WebSocketManager.getInstance().subscribeToMarketPrices(['7'], vi.fn());
    // The waits grow from 3 to 15 s. One connection and five retries make 6; later rounds find no
    // `onclose` handler.
    for (let drops = 0; drops < 10; drops++) {
      sockets.at(-1)!.onclose?.();
      vi.advanceTimersByTime(15_000);
    }
    end();
    return sockets.length - before;
  };
  expect([countTries(), countTries()]).toEqual([6, 6]);
});
