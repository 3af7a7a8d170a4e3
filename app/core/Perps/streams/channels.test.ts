/*
 * Runs the channels against a fake exchange and checks what their subscribers are told, and in
 * which order. `createExchange` records the feeds that a channel opens, `tell` sends a value to
 * those still open, and the returned `selected` and `network` objects let a test switch the
 * account or network midway. The stream tests collect deliveries in an array and compare it whole,
 * so an extra call fails as much as a missing one. Throttling is checked by advancing a stopped
 * clock. The candle test needs no exchange and calls the static merge directly.
 */
import {
  CandlePeriod,
  type PerpsCandleData,
  type PerpsController,
  type PerpsPosition,
  type PerpsPriceUpdate,
} from '@nembra/perps-controller';
import { stopClock } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { PositionStreamChannel } from './accountChannels';
import { CandleStreamChannel } from './CandleStreamChannel';
import { TopOfBookStreamChannel } from './marketChannels';
import { PriceStreamChannel } from './PriceStreamChannel';
import type { PriceMap, StreamPorts } from './types';

const clock = stopClock();
const last = [{ symbol: 'ETH' }] as PerpsPosition[];
const READY = { isConnected: true, isConnecting: false, isInitialized: true } as never;

/** A channel's dependencies, with an exchange controlled by the test. */
function createExchange() {
  const feeds: { symbols?: string[]; callback(value: unknown): void; hasEnded?: boolean }[] = [];
  const follow = (feed: (typeof feeds)[number]) => {
    feeds.push(feed);
    // An ended feed stays in the list with a mark, and `getOpen` filters it out, so a test sees
    // only the feeds that a channel still holds.
    return () => {
      feed.hasEnded = true;
    };
  };
  const selected = { address: '0xA' };
  const controller = {
    state: { activeProvider: 'hyperliquid', isTestnet: false },
    isCurrentlyReinitializing: () => false,
    getCachedUserDataForActiveProvider: () => ({ positions: last }),
    subscribeToPrices: follow,
    subscribeToPositions: follow,
  };
  const ports: StreamPorts = {
    getController: () => controller as unknown as PerpsController,
    getAddress: () => selected.address,
    connection: {
      getConnectionState: () => READY,
      waitForConnection: () => Promise.resolve(),
      isCurrentlyConnecting: () => false,
    },
  };
  const getOpen = () => feeds.filter(({ hasEnded }) => !hasEnded);
  const tell = (value: unknown) => {
    for (const { callback } of getOpen()) callback(value);
  };
  // `network` is the controller's own state object, and the ports read `selected` at each call, so
  // changing either takes effect at once for channels that already exist.
  return { ports, getOpen, tell, selected, network: controller.state };
}
const price = (symbol: string, figure: number) => ({ symbol, price: String(figure) }) as PerpsPriceUpdate;

it('delivers the first price at once, then throttles, and survives a failing subscriber', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'log').mockReturnValue();
  const { ports, tell, getOpen } = createExchange();
  const prices = new PriceStreamChannel({ ports });
  const told: PriceMap[] = [];
  const fail = () => {
    throw new Error('A broken screen');
  };
  prices.subscribeToSymbols({ symbols: ['BTC'], callback: fail });
  prices.subscribeToSymbols({ symbols: ['BTC', 'ETH'], throttleMs: 1_000, callback: (map) => void told.push(map) });
  // Both subscriptions share one open feed for the union of their markets.
  expect(getOpen().map(({ symbols }) => symbols)).toEqual([['BTC', 'ETH']]);

  // BTC 1 goes out at once, and BTC 3 replaces BTC 2 before the interval ends. SOL is in the
  // updates but has no subscriber, so it must not show up.
  for (const step of [1, 2, 3]) tell([price('BTC', step), price('SOL', step)]);
  // Another market changes within the same throttle interval: neither change may be lost.
  tell([price('ETH', 9)]);
  const read = () => told.map((map) => Object.values(map).map(({ symbol, price: figure }) => `${symbol} ${figure}`));
  expect(read()).toEqual([['BTC 1']]);
  await clock.advance(1_000);
  expect(read()).toEqual([['BTC 1'], ['BTC 3', 'ETH 9']]);
});

it('delivers cached positions at once, and the current ones after a pause', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const { ports, tell } = createExchange();
  const positions = new PositionStreamChannel({ ports });
  const told: (PerpsPosition[] | null)[] = [];
  positions.subscribe({ callback: (list) => void told.push(list) });
  expect(told).toEqual([last]);
  positions.pause();
  // Pauses are counted: after two of them the first resume delivers nothing, and the second
  // delivers the empty list that came in meanwhile.
  positions.pause();
  tell([]);
  positions.resume();
  expect(told).toEqual([last]);
  positions.resume();
  expect(told).toEqual([last, []]);
});

it('drops a throttled update when another account is selected', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const { ports, tell, selected } = createExchange();
  const told: unknown[] = [];
  new PositionStreamChannel({ ports }).subscribe({ throttleMs: 1_000, callback: (list) => void told.push(list) });
  // BTC is the first live update and goes out at once. SOL waits for the throttle, and by the time
  // that ends the account is another one.
  for (const symbol of ['BTC', 'SOL']) tell([{ symbol }]);
  selected.address = '0xB';
  await clock.advance(1_000);
  expect(told).toEqual([last, [{ symbol: 'BTC' }]]);
});

it('passes on no best bid of another network, and reports a cleared one', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const { ports, tell, network } = createExchange();
  const offers = new TopOfBookStreamChannel({ ports });
  const watch = () => {
    const told: (string | undefined)[] = [];
    offers.subscribeToSymbol({ symbol: 'ETH', callback: (offer) => void told.push(offer?.bestBid) });
    return told;
  };
  const first = watch();
  tell([{ ...price('ETH', 2500), bestBid: '2499' }]);
  // The stored bid belongs to `hyperliquid|mainnet` and the current scope is now
  // `hyperliquid|testnet`, so `getSnapshot` gives null and the second watcher hears nothing.
  network.isTestnet = true;
  expect(watch()).toEqual([]);
  // Clearing must also reach the watcher that was already told 2499, hence its final undefined.
  offers.clearCache();
  expect(first).toEqual(['2499', undefined]);
});

// The known series covers minutes 0 to 2. Minutes 2 to 4 overlap and extend it, while minutes 9
// and 10 would leave 3 to 8 empty, so the old candles are dropped.
it.each([
  { name: 'goes on from what is known', from: 2, to: 4, times: [0, 1, 2, 3, 4] },
  { name: 'begins anew where there would be a hole', from: 9, to: 10, times: [9, 10] },
])('a candle series $name', ({ from, to, times }) => {
  const series = (first: number, last: number): PerpsCandleData => ({
    symbol: 'ETH',
    interval: CandlePeriod.OneMinute,
    candles: Array.from({ length: last - first + 1 }, (_, index) => {
      // Prices equal the last minute of their series, which shows where a merged candle came from:
      // minute 2 closes at 2 in the known series and at 4 in the new one.
      const figure = String(last);
      return { time: (first + index) * 60_000, open: figure, high: figure, low: figure, close: figure, volume: '1' };
    }),
  });
  const { candles } = CandleStreamChannel.mergeCandleData(series(0, 2), series(from, to));
  expect(candles.map(({ time }) => time / 60_000)).toEqual(times);
  // For equal times the new candle replaces the old one.
  expect(candles.find(({ time }) => time === from * 60_000)?.close).toBe(String(to));
});
