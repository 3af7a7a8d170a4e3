/*
 * Checks a provider's live feeds against a local exchange: what callbacks hear first, what they
 * hear after a change, and what stays open at the exchange afterwards. The tests change the
 * exchange through run and cut or restore its sockets through getControl, then poll with
 * vi.waitFor, because messages arrive some time later. The subscription count is the measure for
 * sharing, reconnecting and cleaning up: tests note it while connected and later expect the same
 * number, or zero.
 */
import { controlWorld, startLocalWorld } from 'local-world';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { CandlePeriod, TimeDuration } from '../constants/connection';
import type {
  PerpsAccountState,
  PerpsCandleData,
  PerpsOrder,
  PerpsOrderBook,
  PerpsOrderFill,
  PerpsPosition,
  PerpsPriceUpdate,
} from '../types/records';
import { startExchange } from './testSetUp';

const { run, createTrader, getControl } = startExchange({ startLocalWorld, controlWorld });
const countSubscriptions = () => run('countSubscriptions', {});

/** Records the values of a feed. */
function listen<Value>() {
  const heard: Value[] = [];
  return { heard, callback: (value: Value) => void heard.push(value), last: () => heard.at(-1) };
}

describe('the feeds', () => {
  it('report the current values and every change, survive a lost connection, and end completely', async () => {
    const { provider, buy } = await createTrader();
    await buy({ size: '0.1' });
    const positions = listen<PerpsPosition[]>();
    const orders = listen<PerpsOrder[]>();
    const account = listen<PerpsAccountState | null>();
    const caps = listen<string[]>();
    const prices = listen<PerpsPriceUpdate[]>();
    const book = listen<PerpsOrderBook>();
    const candles = listen<PerpsCandleData>();
    const fills = vi.fn<(fills: PerpsOrderFill[], isSnapshot?: boolean) => void>();
    const all = [positions, orders, account, caps, prices, book, candles];
    const leave = [
      provider.subscribeToPositions(positions),
      provider.subscribeToOrders(orders),
      provider.subscribeToAccount(account),
      provider.subscribeToOICaps(caps),
      provider.subscribeToOrderFills({ callback: fills }),
      provider.subscribeToPrices({
        symbols: ['ETH', 'xyz:GOLD'],
        includeMarketData: true,
        includeOrderBook: true,
        ...prices,
      }),
      provider.subscribeToOrderBook({ symbol: 'ETH', levels: 2, ...book }),
      provider.subscribeToCandles({
        symbol: 'ETH',
        interval: CandlePeriod.OneMinute,
        duration: TimeDuration.OneDay,
        ...candles,
      }),
    ];
    await vi.waitFor(() => expect(all.every(({ heard }) => heard.length > 0)).toBe(true));
    expect(positions.heard[0]).toMatchObject([{ symbol: 'ETH', size: '0.1' }]);
    expect(fills.mock.calls[0]).toMatchObject([[{ direction: 'Open Long' }], true]);
    // A day has 1,440 minutes, which lies within the 200 to 1,500 candles that followCandles
    // requests, so more than 1,000 must arrive.
    expect(candles.last()?.candles.length).toBeGreaterThan(1_000);
    const read = await provider.getAccountState();
    expect(account.heard[0]).toEqual(read);
    const open = await countSubscriptions();

    await getControl().run('world', 'dropSockets', { of: 'hyperliquid' });
    // The count must return to the number from before the cut: fewer would mean a lost feed, more
    // a channel that was opened twice.
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(open), 30_000);
    await run('capOpenInterest', { coin: 'SOL', isCapped: true });
    // Without a size this buys 0.4, so the position grows to 0.1 + 0.4 = 0.5, and the stop loss
    // adds the one order expected below.
    await buy({ stopLossPrice: '2300' });
    await run('setPrice', { coin: 'ETH', price: 2600 });
    await vi.waitFor(() => {
      expect(positions.last()).toMatchObject([{ size: '0.5', stopLossCount: 1 }]);
      expect(orders.last()).toMatchObject([{ detailedOrderType: 'Stop Market', triggerPrice: '2300.0' }]);
      // Both buys were filled at 2500.2, so the profit is 0.5 × 99.8 = 49.9.
      expect(Number(account.last()?.unrealizedPnl)).toBeCloseTo(0.5 * (2600 - 2500.2), 3);
      expect(caps.last()).toEqual(['SOL']);
      expect(fills.mock.lastCall).toMatchObject([[{ size: '0.4' }], false]);
      const price = prices.heard.flat().findLast(({ symbol }) => symbol === 'ETH');
      expect(price).toMatchObject({ price: '2600.0', bestBid: '2599.8', volume24h: 1.9e9, isTradable: true });
      // The empty object matches any level, but the array's length must match too, which checks
      // the cut to two levels.
      expect(book.last()?.bids).toMatchObject([{ price: '2599.8' }, {}]);
      expect(candles.last()?.candles.at(-1)).toMatchObject({ close: '2600.0' });
    });
    await run('capOpenInterest', { coin: 'SOL', isCapped: false });
    // Each function runs twice: a second call must not throw, and the count must still reach
    // exactly zero.
    for (const end of [...leave, ...leave]) end();
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0));
  });

  it('are shared, and the same function can subscribe twice', async () => {
    const { provider, buy } = await createTrader();
    const { heard, callback } = listen<PerpsPosition[]>();
    const leave = provider.subscribeToPositions({ callback });
    await vi.waitFor(() => expect(heard).toEqual([[]]));
    const open = await countSubscriptions();
    const leaveAgain = provider.subscribeToPositions({ callback });
    // Nothing is awaited since the second subscription, so the known value must have been
    // delivered during the call itself.
    expect(heard).toEqual([[], []]);
    expect(await countSubscriptions()).toBe(open);
    leave();
    // The repeated call must not remove the other subscription, which has the same function;
    // otherwise the purchase below would go unheard.
    leave();
    await buy();
    await vi.waitFor(() => expect(heard.at(-1)).toMatchObject([{ size: '0.4' }]));
    leaveAgain();
    // Ended before the channel is open.
    provider.subscribeToPrices({ symbols: ['SOL', 'xyz:TSLA'], callback: () => heard.push([]) })();
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0));
  });

  it('report each change once, and do not repeat an old price as a new one', async () => {
    const { provider } = await createTrader();
    const [one, other] = [listen<PerpsPriceUpdate[]>(), listen<PerpsPriceUpdate[]>()];
    provider.subscribeToPrices({ symbols: ['ETH'], ...one });
    await vi.waitFor(() => expect(one.heard).toHaveLength(1));
    provider.subscribeToPrices({ symbols: ['ETH', 'SOL'], ...other });
    expect(other.heard).toHaveLength(1);
    expect(other.heard[0]?.[0]).toEqual(one.heard[0]?.[0]);
    await run('setPrice', { coin: 'ETH', price: 2510 });
    await vi.waitFor(() => expect(other.last()?.[0]?.price).toBe('2510.0'));
    // One first value and one change for each listener: the second subscription must not send the
    // first listener its old price again.
    expect([one.heard.length, other.heard.length]).toEqual([2, 2]);
  });

  it('keep accounts apart', async () => {
    const { provider, other, state, buy } = await createTrader();
    await buy();
    const [mine, theirs] = [listen<PerpsPosition[]>(), listen<PerpsPosition[]>()];
    provider.subscribeToPositions(mine);
    provider.subscribeToOrderFills({ callback: () => {} });
    await vi.waitFor(() => expect(mine.last()).toHaveLength(1));
    await vi.waitFor(async () => expect(await provider.getOrFetchFills()).toHaveLength(1));
    state.selected = other;
    provider.subscribeToPositions(theirs);
    // The whole list is compared, so even a brief report of the first account's position would add
    // an entry and fail the test.
    await vi.waitFor(() => expect(theirs.heard).toEqual([[]]));
    expect(await provider.getOrFetchFills()).toEqual([]);
  });

  it('complete the candle that ended during a lost connection', async () => {
    const { provider } = await createTrader();
    const { last, callback } = listen<PerpsCandleData>();
    provider.subscribeToCandles({ symbol: 'ETH', interval: CandlePeriod.OneHour, callback });
    await vi.waitFor(() => expect(last()?.candles.at(-1)).toMatchObject({ close: '2500.0' }));
    const { time } = last()!.candles.at(-1)!;
    // The exchange goes down before the sockets are cut; otherwise the client could reconnect at
    // once and hear the price of 3000 live.
    await getControl().setScenario('hyperliquid', 'down');
    await getControl().run('world', 'dropSockets', { of: 'hyperliquid' });
    await run('setPrice', { coin: 'ETH', price: 3000 });
    onTestFinished(() => void vi.useRealTimers());
    // Moves the date by one candle period while timers keep running, since fake timers are not
    // switched on. The 3000 thus stays the close of the old candle, and 2600 opens the next one.
    vi.setSystemTime(Date.now() + 3_600_000);
    await run('setPrice', { coin: 'ETH', price: 2600 });
    await getControl().setScenario('hyperliquid', 'normal');
    await vi.waitFor(() => {
      // One new candle is no gap to followCandles, which looks for more than 1.5 periods. Only the
      // reload after the reconnection can therefore bring the old candle's high and close of 3000.
      expect(last()?.candles.at(-2)).toMatchObject({ time, high: '3000.0', close: '3000.0' });
      expect(last()?.candles.at(-1)).toMatchObject({ time: time + 3_600_000, close: '2600.0' });
    }, 30_000);
  });

  it('report the DEXs that answer when another one does not', async () => {
    const { user, buy } = await createTrader();
    expect(await buy({ symbol: 'xyz:GOLD', size: '0.1' })).toMatchObject({ success: true });
    await run('failDex', { dex: 'alt', isFailing: true });
    onTestFinished(async () => void (await run('failDex', { dex: 'alt', isFailing: false })));
    const getSelectedAccount = () => ({ address: user, isHardware: false });
    const wallet = { getSelectedAccount, isUnlocked: () => true, signTypedData: async () => user };
    // A second trader for the same user is created while one DEX is failing, so its feed has to
    // start during the failure.
    const { provider } = await createTrader({ wallet });
    const { last, callback } = listen<PerpsPosition[]>();
    provider.subscribeToPositions({ callback });
    await vi.waitFor(() => expect(last()).toMatchObject([{ symbol: 'xyz:GOLD' }]), 30_000);
  });

  it('resume after the connection was given up', async () => {
    const { provider } = await createTrader();
    const prices = listen<PerpsPriceUpdate[]>();
    const account = listen<PerpsAccountState | null>();
    provider.subscribeToPrices({ symbols: ['ETH'], ...prices });
    provider.subscribeToAccount(account);
    await vi.waitFor(() => expect(prices.heard.length * account.heard.length).toBeGreaterThan(0));
    const open = await countSubscriptions();
    await getControl().setScenario('hyperliquid', 'down');
    await getControl().run('world', 'dropSockets', { of: 'hyperliquid' });
    // Waits until the provider itself reports that it is disconnected. Restoring the exchange
    // earlier could test no more than an ordinary reconnection.
    await vi.waitFor(() => expect(provider.getWebSocketConnectionState()).toBe('disconnected'), 30_000);
    await getControl().setScenario('hyperliquid', 'normal');
    // Nothing here asks the provider to connect again, so it has to come back and reopen its
    // channels by itself.
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(open), 30_000);
    await run('setPrice', { coin: 'ETH', price: 2700 });
    await vi.waitFor(() => expect(prices.heard.flat().at(-1)?.price).toBe('2700.0'));
    // Neither subscription was ended by its own function, so disconnect must close them both.
    await provider.disconnect();
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0));
  });
});
