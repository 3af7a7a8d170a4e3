/*
 * Runs the client service and the aggregated order book against a local imitation of the exchange,
 * and checks what callers can observe: states, errors, shared requests and subscriptions. One
 * world and one funded wallet serve all tests, so balance and positions carry over from test to
 * test. The tests steer the world through control: a scenario such as silent or down changes its
 * behaviour, and recorded requests show what was sent. Whatever createService and createConnection
 * make is put into open, and is closed after each test once the scenario is back to normal.
 */
import { setClockAhead } from '@nembra/test-kit';
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { CandlePeriod, WebSocketConnectionState } from '../constants/connection';
import type { PerpsOrderBook } from '../types/records';
import { resetPerpsRestCacheForTests } from '../utils/coalescePerpsRestRequest';
import { AggregatedOrderBookConnection } from './AggregatedOrderBookConnection';
import { infoSchemas } from './answerSchemas';
import { HyperLiquidClientService } from './HyperLiquidClientService';

const { Connected, Connecting, Disconnected } = WebSocketConnectionState;
const HOUR_MS = 3_600_000;
/**
 * Few retries and a short delay let the test of giving up finish within its wait of 30 seconds.
 */
const transportConfig = { timeout: 5_000, reconnect: { maxRetries: 2, reconnectionDelay: 20 } };
const wallet = privateKeyToAccount(generatePrivateKey());
const user = wallet.address;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let apiUrls: { mainnet: string; testnet: string };
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  apiUrls = { mainnet: `${world.url}/hyperliquid/mainnet`, testnet: `${world.url}/hyperliquid/testnet` };
  // The first test expects exactly this amount to be withdrawable, so nothing may open a position
  // before it.
  await control.run('hyperliquid', 'credit', { wallet: user, dollars: '1000' });
});
afterAll(async () => {
  await world.stop();
});

/**
 * Holds services, which have disconnect, and order book connections, which have close. Both
 * methods are optional here, so one loop can end either kind.
 */
const open: { disconnect?(): Promise<void>; close?(): void }[] = [];
afterEach(async () => {
  // Comes first, so that the next test does not start with a silent or broken exchange.
  await control.setScenario('hyperliquid', 'normal');
  // Taking the entries out while looping over them keeps a later test from closing them again.
  for (const one of open.splice(0)) {
    await one.disconnect?.();
    one.close?.();
  }
  // A result left in this cache could answer a request of the next test without anything being
  // sent.
  resetPerpsRestCacheForTests();
});
const countSubscriptions = (network?: 'testnet') => control.run('hyperliquid', 'countSubscriptions', { network });

function createService() {
  const infrastructure = { logger: { error: vi.fn() }, debugLogger: { log: vi.fn() } };
  const service = new HyperLiquidClientService(infrastructure, { apiUrls, transportConfig });
  open.push(service);
  const states: string[] = [];
  // The listener is told the current state on subscribing, which is why the first test finds a
  // Disconnected entry before the connection is opened.
  service.subscribeToConnectionState((state, attempt) => states.push(`${state} ${attempt}`));
  return { service, states, ...infrastructure };
}

describe('the connection to the exchange', () => {
  it('opens on first use, and reports its state', async () => {
    const { service, states } = createService();
    expect(() => service.getInfoClient()).toThrow('CLIENT_NOT_INITIALIZED');
    await expect(service.ensureTransportReady()).rejects.toThrow('Subscription client not initialized');
    await service.initialize(wallet);
    await service.ensureTransportReady();
    expect(states).toEqual([`${Disconnected} 0`, `${Connecting} 0`, `${Connected} 0`]);
    expect(Number((await service.getInfoClient().clearinghouseState({ user })).withdrawable)).toBe(1000);

    const subscriptions = service.getSubscriptionClient();
    const stranger = privateKeyToAccount(generatePrivateKey());
    // Another wallet replaces the signer but keeps the socket, so running subscriptions survive.
    // The refused action names the stranger's address, which shows that the new wallet signed it.
    await service.initialize(stranger);
    expect(service.getSubscriptionClient()).toBe(subscriptions);
    await expect(service.getExchangeClient().updateLeverage({ asset: 1, isCross: false, leverage: 2 })).rejects.toThrow(
      stranger.address.toLowerCase(),
    );
  });

  it('reports each attempt to reconnect, and recovers by itself', async () => {
    const { service, states } = createService();
    const onReconnect = vi.fn(async () => {});
    service.setOnReconnectCallback(onReconnect);
    await service.initialize(wallet);
    await service.ensureTransportReady();
    await control.run('world', 'dropSockets', { of: 'hyperliquid' });
    // The attempt number is 1 while reconnecting and returns to 0 on success. Only the last two
    // entries count, as opening the connection has already added three.
    await vi.waitFor(() => expect(states.slice(-2)).toEqual([`${Connecting} 1`, `${Connected} 0`]));
    // The callback is for a recreated connection, not for one that the transport restores by
    // itself.
    expect(onReconnect).not.toHaveBeenCalled();
  });

  it('is soon reported as lost when the exchange goes silent', async () => {
    const { service } = createService();
    await service.initialize(wallet);
    await service.ensureTransportReady();
    await control.setScenario('hyperliquid', 'silent');
    // The socket is not closed here, so the loss can only be noticed by missing answers. That
    // takes time, hence the longer wait.
    await vi.waitFor(() => expect(service.getConnectionState()).toBe(Connecting), 10_000);
  });

  it('reports when it gives up, and is recreated on the next use', async () => {
    const { service, states } = createService();
    const onTerminate = vi.fn();
    const onReconnect = vi.fn(async () => {});
    service.setOnTerminateCallback(onTerminate);
    service.setOnReconnectCallback(onReconnect);
    await service.initialize(wallet);
    await service.ensureTransportReady();
    // Must precede the dropping of sockets. Otherwise the first retry would succeed, as in the
    // test of reconnecting above.
    await control.setScenario('hyperliquid', 'down');
    await control.run('world', 'dropSockets', { of: 'hyperliquid' });
    await vi.waitFor(() => expect(onTerminate).toHaveBeenCalledOnce(), 30_000);
    expect(service.getConnectionState()).toBe(Disconnected);

    await control.setScenario('hyperliquid', 'normal');
    await service.ensureSubscriptionClient(wallet);
    expect(states.at(-1)).toBe(`${Connected} 0`);
    expect(onReconnect).toHaveBeenCalledOnce();
    // Two disconnects at once must both finish, and closing on purpose must not count as a
    // termination: the callback stays at its one call.
    await Promise.all([service.disconnect(), service.disconnect()]);
    expect(onTerminate).toHaveBeenCalledOnce();
    expect(() => service.getExchangeClient()).toThrow('CLIENT_NOT_INITIALIZED');
  });

  it('waits no longer than the given time', async () => {
    const { service } = createService();
    // Set before initializing, so that the connection cannot become ready within the one
    // millisecond.
    await control.setScenario('hyperliquid', 'silent');
    await service.initialize(wallet);
    await expect(service.ensureTransportReady({ timeoutMs: 1 })).rejects.toThrow('ready timeout after 1ms');
  });

  it('is closed at once when the network is switched', async () => {
    const { service } = createService();
    await service.initialize(wallet);
    service.setTestnetMode(true);
    // Checked without awaiting anything: the old clients must be gone as soon as the mode is set,
    // so that no action can still go to the previous network.
    expect(() => service.getExchangeClient()).toThrow('CLIENT_NOT_INITIALIZED');
    await service.initialize(wallet);
    const meta = await service.getInfoClient({ useHttp: true }).meta();
    expect(meta.universe[0]?.name).not.toBe('BTC');
  });

  it('shares requests for candles and past orders, except those that can be aborted', async () => {
    const { service, logger } = createService();
    await service.initialize(wallet);
    await control.forgetRequests('hyperliquid');
    const request = { symbol: 'ETH', interval: CandlePeriod.OneHour };
    const [one, other] = await Promise.all([1, 2].map(() => service.fetchHistoricalCandles(request)));
    // Compares identity, not content: both callers get the very same object, so neither may modify
    // it.
    expect(one).toBe(other);
    expect(one?.candles).toHaveLength(101);
    expect(one?.candles.at(-1)).toMatchObject({ time: expect.any(Number), close: '2500.0' });
    // The same address in mixed and in lower case must lead to a single request, so the letter
    // case may not separate shared requests.
    await Promise.all([user, user.toLowerCase()].map((address) => service.fetchHistoricalOrders(address)));
    const asked = (await control.readRequests('hyperliquid')).map(({ body }) => `${JSON.stringify(body)}`);
    expect(asked.filter((body) => body.includes('candleSnapshot'))).toHaveLength(1);
    expect(asked.filter((body) => body.includes('historicalOrders'))).toHaveLength(1);

    await control.setScenario('hyperliquid', 'silent');
    const patience = new AbortController();
    const late = service.fetchHistoricalCandles({ ...request, endTime: Date.now(), signal: patience.signal });
    // Aborted while the exchange is silent, so the rejection can only come from the signal.
    // Cancelling is no failure and must leave the error log empty.
    patience.abort();
    await expect(late).rejects.toMatchObject({ name: 'AbortError' });
    expect(logger.error).not.toHaveBeenCalled();
  });

  it('numbers actions by the correct time, and uses no number twice', async () => {
    const { service } = createService();
    await service.initialize(wallet);
    await control.forgetRequests('hyperliquid');
    const setLeverage = () => service.getExchangeClient().updateLeverage({ asset: 1, isCross: false, leverage: 2 });
    await setLeverage();
    await setClockAhead(HOUR_MS);
    await setLeverage();
    await setClockAhead(72 * HOUR_MS);
    await expect(setLeverage()).rejects.toThrow('Invalid nonce');
    // Requests without a nonce vanish, because flatMap flattens the empty array to nothing. The
    // refused action was sent too, so its nonce is the third.
    const nonces = (await control.readRequests('hyperliquid')).flatMap(({ body }) => Object(body).nonce ?? []);
    // The clock was moved by an hour between these two actions, yet their numbers differ by 1 and
    // not by 3,600,000.
    expect(nonces[1]).toBe(nonces[0] + 1);
    // One digit of precision allows a difference of less than 0.05 hours, or three minutes, which
    // leaves room for the time the test itself takes.
    expect((nonces[0] - nonces[2]) / HOUR_MS).toBeCloseTo(72, 1);
  });

  it('rejects answers that it cannot read', async () => {
    const { service, logger } = createService();
    await service.initialize(wallet);
    const client = service.getInfoClient({ useHttp: true });
    await control.setScenario('hyperliquid', 'wrong');
    // The message ends with the path of the first invalid field, so this also shows which field
    // the answer failed at.
    await expect(client.clearinghouseState({ user })).rejects.toThrow('cannot be read at marginSummary');
    await expect(service.fetchHistoricalCandles({ symbol: 'ETH', interval: CandlePeriod.OneDay })).rejects.toThrow();
    // Two calls have failed by now, but only one error may be logged.
    expect(logger.error).toHaveBeenCalledOnce();
  });
});

it('the schemas accept every answer of the exchange, with and without markets', async () => {
  // Without an open position, the list in clearinghouseState would be empty and the schema of a
  // position would not be tried.
  await control.run('hyperliquid', 'openCross', { wallet: user, coin: 'ETH', size: '0.1' });
  // Fields that some request types need besides the common ones. A new schema whose request needs
  // more than type, user and startTime must get an entry here.
  const asks: Record<string, object> = {
    l2Book: { coin: 'ETH' },
    activeAssetData: { coin: 'ETH' },
    candleSnapshot: { req: { coin: 'ETH', interval: '1d', startTime: 0 } },
    orderStatus: { oid: 1 },
    maxBuilderFee: { builder: user },
  };
  for (const scenario of ['normal', 'empty']) {
    await control.setScenario('hyperliquid', scenario);
    for (const [type, schema] of Object.entries(infoSchemas)) {
      const body = JSON.stringify({ type, user, startTime: 0, ...asks[type] });
      // Asks directly, without the client, so the schema sees the raw answer. A result has issues
      // only if validation failed.
      const answer = await fetch(`${apiUrls.mainnet}/info`, { method: 'POST', body });
      const { '~standard': check } = schema;
      expect(await check.validate(await answer.json()), `${scenario} ${type}`).not.toHaveProperty('issues');
    }
  }
});

describe('the aggregated order book', () => {
  const createConnection = (isTestnet = () => false) => {
    const connection = new AggregatedOrderBookConnection({ apiUrls, isTestnet, transportConfig });
    open.push(connection);
    const read = (params: { nSigFigs?: 2 | 3 | 4 | 5; levels?: number; symbol?: string }) => {
      const books: PerpsOrderBook[] = [];
      const onError = vi.fn();
      const leave = connection.subscribe({ symbol: 'BTC', ...params, callback: (book) => books.push(book), onError });
      return { books, onError, leave };
    };
    return { connection, read };
  };

  it('is shared by its subscribers, each with the requested number of levels', async () => {
    const { read } = createConnection();
    // The same market and grouping, but different numbers of levels: one subscription at the
    // exchange must serve both, and the cut to one level happens per subscriber.
    const [few, all] = [read({ nSigFigs: 4, levels: 1 }), read({ nSigFigs: 4 })];
    await vi.waitFor(() => expect(few.books[0]?.bids).toHaveLength(1));
    expect(all.books[0]?.bids.length).toBeGreaterThan(1);
    expect(await countSubscriptions()).toBe(1);
    few.leave();
    // Leaving twice must count once. Otherwise the second call could end the subscription that the
    // other reader still uses.
    few.leave();
    await control.run('hyperliquid', 'setPrice', { coin: 'BTC', price: 66_000 });
    await vi.waitFor(() => expect(all.books.length).toBeGreaterThan(1));
    expect(few.books).toHaveLength(1);
    all.leave();
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0));
  });

  it('never mixes two groupings of one market, and keeps the other markets', async () => {
    const { read } = createConnection();
    const [fine, ether] = [read({ nSigFigs: 5 }), read({ symbol: 'ETH' })];
    // The product is above zero only when both readers have received a book.
    await vi.waitFor(() => expect(fine.books.length * ether.books.length).toBeGreaterThan(0));
    const coarse = read({ nSigFigs: 2 });
    expect(fine.onError).toHaveBeenCalledOnce();
    // Requires a coarse book and at least two for ETH, so the other market is shown to have
    // received something as well: with one ETH book the product is 0.
    await vi.waitFor(() => expect(coarse.books.length * (ether.books.length - 1)).toBeGreaterThan(0));
    // Two significant figures leave prices such as 66000.0. A price like 65990.0 would come from
    // the finer grouping.
    for (const { bids } of coarse.books) expect(bids[0]?.price).toMatch(/^\d\d000\.0$/);
    await vi.waitFor(async () => expect(await countSubscriptions()).toBe(2));
  });

  it('moves to the other network with the next subscription', async () => {
    let isTestnet = false;
    const { read } = createConnection(() => isTestnet);
    const first = read({});
    await vi.waitFor(() => expect(first.books).toHaveLength(1));
    // Changing the flag does nothing by itself; it is read again when the next subscription is
    // made.
    isTestnet = true;
    const second = read({ symbol: 'ETH' });
    await vi.waitFor(() => expect(second.books).toHaveLength(1));
    // The earlier BTC subscription moves along with the new one for ETH, so mainnet ends with none
    // and testnet with two.
    await vi.waitFor(async () =>
      expect([await countSubscriptions(), await countSubscriptions('testnet')]).toEqual([0, 2]),
    );
  });
});
