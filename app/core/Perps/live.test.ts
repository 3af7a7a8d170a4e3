import { CandlePeriod, type PerpsCandleData, type PerpsMarketData, type PerpsPosition } from '@nembra/perps-controller';
import { type controlWorld, type LocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { startAppWorld } from '~/test/startAppWorld';
import { type RunningWallet, startEngine } from '~/test/startEngine';
import type { PriceMap } from './streams/types';

const [address] = testWallets.funded.addresses;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: RunningWallet;
let live: typeof import('./live');

beforeAll(async () => {
  ({ world, control } = await startAppWorld());
  wallet = await startEngine();
  const { accountTreeInitService } = await import('~/core/AccountTreeInitService');
  await accountTreeInitService.initializeAccountTree();
  live = await import('./live');
  // Shortens the grace period before the connection closes.
  const { backgroundTimer } = await import('~/platform/background-timer');
  const { start } = backgroundTimer;
  vi.spyOn(backgroundTimer, 'start').mockImplementation((_graceMs, callback) => start(200, callback));
});
afterAll(async () => {
  await wallet?.Engine.destroyEngine();
  await world.stop();
});

const run = (command: string, input: object = {}) => control.run('hyperliquid', command as never, input as never);
const countSubscriptions = () => run('countSubscriptions') as Promise<number>;
/** Waits until the number no longer changes. */
const countSettledSubscriptions = () =>
  vi.waitFor(async () => {
    const count = await countSubscriptions();
    await new Promise((resolve) => setTimeout(resolve, 500));
    expect(await countSubscriptions()).toBe(count);
    return count;
  }, 30_000);
const connection = () => live.PerpsConnectionManager;
const streams = () => live.getStreamManagerInstance();
const enter = (options?: Parameters<typeof live.PerpsConnectionManager.connect>[0]) => {
  onTestFinished(() => connection().disconnect());
  return connection().connect(options);
};

function watchPrices(symbols: string[]) {
  const told: PriceMap[] = [];
  const leave = streams().prices.subscribeToSymbols({ symbols, callback: (prices) => void told.push(prices) });
  onTestFinished(leave);
  return { told, readLast: (symbol: string) => Number(told.at(-1)?.[symbol]?.price), leave };
}

function watchPositions() {
  const told: (PerpsPosition[] | null)[] = [];
  onTestFinished(streams().positions.subscribe({ callback: (positions) => void told.push(positions) }));
  return { told, readSymbols: () => told.at(-1)?.map(({ symbol }) => symbol) };
}

it('connects once at the start, and reconnects only when the offered markets change', async () => {
  const { PerpsController, RemoteFeatureFlagController } = wallet.Engine.context;
  const { EngineService } = await import('~/core/EngineService');
  const readLine = () => ({
    lines: PerpsController.state.initializationAttempts,
    isConnected: connection().getConnectionState().isConnected,
  });
  // The store may not know the selected account yet.
  EngineService.flushState();
  await enter();
  // Reading the flags for the first time changed the build's market lists. If that caused a reconnection, its timer
  // would end before this wait.
  expect(PerpsController.state.hip3ConfigVersion).toBe(1);
  EngineService.flushState();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(readLine()).toEqual({ lines: 1, isConnected: true });

  RemoteFeatureFlagController.setFlagOverride('perpsHip3BlocklistMarkets', ['xyz:GOLD']);
  await vi.waitFor(() => expect(readLine()).toEqual({ lines: 2, isConnected: true }), 30_000);
  // Otherwise the change back would disturb the next test.
  RemoteFeatureFlagController.removeFlagOverride('perpsHip3BlocklistMarkets');
  await vi.waitFor(() => expect(readLine()).toEqual({ lines: 3, isConnected: true }), 30_000);
});

it('connects with few requests, because the exchange limits those of a minute and then refuses orders', async () => {
  await vi.waitFor(() => expect(connection().getConnectionState().isInitialized).toBe(false), 30_000);
  await control.forgetRequests('hyperliquid');
  await enter();
  await countSettledSubscriptions();
  // What is read over the socket does not count.
  const posts = (await control.readRequests('hyperliquid')).filter(({ method }) => method === 'POST');
  const asked = posts.map(({ body }) => JSON.stringify(body));
  expect(asked).toContainEqual(expect.stringContaining('spotMeta'));
  expect(asked).not.toContainEqual(expect.stringContaining('frontendOpenOrders'));
  expect(asked).toHaveLength(new Set(asked).size);
});

it('lets an order end before it reconnects for new markets', async () => {
  const { PerpsController, RemoteFeatureFlagController } = wallet.Engine.context;
  await enter();
  let answer = (_fee: undefined) => {};
  const resolveFee = vi.fn(() => new Promise<undefined>((resolve) => (answer = resolve)));
  PerpsController.setControllerDependencies({ rewardsIntegrationService: { resolveFee } });
  onTestFinished(() =>
    PerpsController.setControllerDependencies({ rewardsIntegrationService: { resolveFee: async () => undefined } }),
  );
  const lines = PerpsController.state.initializationAttempts;
  const placed = PerpsController.placeOrder({ symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market' });
  await vi.waitFor(() => expect(resolveFee).toHaveBeenCalled());
  RemoteFeatureFlagController.setFlagOverride('perpsHip3BlocklistMarkets', ['xyz:GOLD']);
  // The connection waits a moment for more changes.
  await new Promise((resolve) => setTimeout(resolve, 500));
  answer(undefined);
  expect(await placed).toMatchObject({ success: true });
  await vi.waitFor(() => expect(PerpsController.state.initializationAttempts).toBe(lines + 1), 30_000);

  RemoteFeatureFlagController.removeFlagOverride('perpsHip3BlocklistMarkets');
  await vi.waitFor(() => expect(PerpsController.state.initializationAttempts).toBe(lines + 2), 30_000);
  await connection().waitForConnection();
  expect(await PerpsController.closePosition({ symbol: 'ETH' })).toMatchObject({ success: true });
});

it('reports prices and positions, and ends every subscription', async () => {
  await connection().connect();
  expect(connection().getConnectionState()).toMatchObject({ isConnected: true, isInitialized: true, error: null });
  const prices = watchPrices(['ETH', 'BTC']);
  const positions = watchPositions();
  await vi.waitFor(() => expect(Object.keys(prices.told.at(-1) ?? {})).toEqual(['ETH', 'BTC']), 30_000);
  await run('setPrice', { coin: 'ETH', price: 2600 });
  await vi.waitFor(() => expect(prices.readLast('ETH')).toBeCloseTo(2600, -1), 30_000);
  await run('openCross', { wallet: address, coin: 'BTC', size: '0.01' });
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual(['BTC']), 30_000);

  await vi.waitFor(() => expect(streams().prices.getSnapshot()).toHaveProperty('SOL'), 30_000);
  const preloaded = await countSettledSubscriptions();
  for (const symbol of Object.keys(streams().prices.getSnapshot() ?? {}).slice(0, 20)) {
    const leaves = [
      streams().prices.subscribeToSymbols({ symbols: [symbol], callback: () => {} }),
      streams().focusedPrice.subscribeToSymbol({ symbol, callback: () => {} }),
      streams().topOfBook.subscribeToSymbol({ symbol, callback: () => {} }),
    ];
    await new Promise((resolve) => setTimeout(resolve, 20));
    for (const leave of leaves) leave();
  }
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(preloaded), 30_000);

  await connection().disconnect();
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0), 30_000);
  expect(connection().getConnectionState()).toMatchObject({ isConnected: false, isInGracePeriod: false });
});

it('subscribes to all markets only while perps are shown', async () => {
  const root = { source: 'wallet_root_mount' } as const;
  await connection().connect(root);
  onTestFinished(() => connection().disconnect(root));
  await connection().connect();
  await vi.waitFor(() => expect(streams().prices.getSnapshot()).toHaveProperty('SOL'), 30_000);
  // The prices of all markets must be subscribed to again on the new socket.
  await wallet.Engine.context.PerpsController.reconnect();
  await vi.waitFor(async () => expect(await countSubscriptions()).toBeGreaterThan(0), 30_000);
  await connection().disconnect();
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0), 30_000);
  expect(connection().getConnectionState().isConnected).toBe(true);
});

it("keeps a screen's last prices while the connection is closed, and updates them afterwards", async () => {
  await connection().connect();
  const prices = watchPrices(['ETH']);
  await vi.waitFor(() => expect(prices.readLast('ETH')).toBeGreaterThan(0), 30_000);
  await connection().disconnect();
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0), 30_000);
  expect(prices.readLast('ETH')).toBeGreaterThan(0);
  expect(connection().getLineState().isLive).toBe(false);
  await run('setPrice', { coin: 'ETH', price: 2650 });
  await enter();
  await vi.waitFor(() => expect(prices.readLast('ETH')).toBeCloseTo(2650, -1), 30_000);
});

describe('closes the connection when nothing uses it any more', () => {
  it.each([
    {
      name: 'after a failure, though the exchange comes back',
      async leave() {
        await control.setScenario('hyperliquid', 'down');
        await expect(connection().connect()).rejects.toThrow();
        await connection().disconnect();
        await control.setScenario('hyperliquid', 'normal');
      },
    },
    {
      name: 'while it is made anew',
      async leave() {
        await connection().connect();
        const renewal = connection().reconnectWithNewContext({ force: true });
        await connection().disconnect();
        await renewal;
      },
    },
    {
      name: 'when the network is switched soon after',
      async leave() {
        await connection().connect();
        await connection().disconnect();
        const { PerpsController } = wallet.Engine.context;
        await PerpsController.toggleTestnet();
        onTestFinished(async () => {
          await PerpsController.toggleTestnet();
          await PerpsController.disconnect();
        });
      },
    },
  ])('$name', async ({ leave }) => {
    onTestFinished(async () => void (await control.setScenario('hyperliquid', 'normal')));
    const { PerpsController } = wallet.Engine.context;
    const hasEnded = () => PerpsController.getActiveProviderOrNull() === null;
    await vi.waitFor(() => expect(hasEnded()).toBe(true), 30_000);
    await leave();
    await vi.waitFor(() => expect(hasEnded()).toBe(true), 30_000);
    await new Promise((resolve) => setTimeout(resolve, 1_500));
    expect(hasEnded()).toBe(true);
  });
});

it('clears the data of the old account, network or locked wallet', async () => {
  await enter();
  const prices = watchPrices(['ETH']);
  const positions = watchPositions();
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual(['BTC']), 30_000);

  const { AccountTreeController, KeyringController, MultichainAccountService, PerpsController } = wallet.Engine.context;
  const own = AccountTreeController.state.selectedAccountGroup || expect.fail();
  await MultichainAccountService.init();
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
  const groups = Object.values(AccountTreeController.state.accountTree.wallets).flatMap((one) =>
    Object.values(one.groups),
  );
  positions.told.length = 0;
  AccountTreeController.setSelectedAccountGroup(groups.at(-1)!.id);
  expect(streams().positions.getSnapshot()).toBeNull();
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual([]), 30_000);
  expect(positions.told.flat().filter(Boolean)).toEqual([]);
  AccountTreeController.setSelectedAccountGroup(own);
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual(['BTC']), 30_000);

  await run('setPrice', { coin: 'ETH', price: 1234, network: 'testnet' });
  await PerpsController.toggleTestnet();
  await vi.waitFor(() => expect(prices.readLast('ETH')).toBeCloseTo(1234, -1), 30_000);
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual([]), 30_000);
  await PerpsController.toggleTestnet();
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual(['BTC']), 30_000);

  await KeyringController.setLocked();
  await vi.waitFor(async () => expect(await countSubscriptions()).toBe(0), 30_000);
  expect([streams().positions.getSnapshot(), prices.told.at(-1)]).toEqual([null, {}]);
  await KeyringController.submitPassword(testWallets.funded.password);
  await vi.waitFor(() => expect(positions.readSymbols()).toEqual(['BTC']), 30_000);
});

it('recovers from a lost socket without a gap in the candles', async () => {
  await enter();
  const prices = watchPrices(['ETH']);
  const charts: PerpsCandleData[] = [];
  const chart = { symbol: 'ETH', interval: CandlePeriod.OneMinute };
  onTestFinished(streams().candles.subscribe({ ...chart, callback: (data) => void charts.push(data) }));
  await vi.waitFor(() => expect(charts.at(-1)?.candles.length).toBeGreaterThan(50), 30_000);
  expect(connection().getLineState().isLive).toBe(true);
  const states: boolean[] = [];
  onTestFinished(connection().subscribe(() => void states.push(connection().getLineState().isLive)));

  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await vi.waitFor(() => expect(states).toContain(false), 30_000);
  await control.run('world', 'moveClock', { seconds: 300 });
  await vi.waitFor(() => expect(connection().getLineState().isLive).toBe(true), 30_000);
  await run('setPrice', { coin: 'ETH', price: 2711 });
  await vi.waitFor(() => expect(prices.readLast('ETH')).toBeCloseTo(2711, -1), 30_000);
  await vi.waitFor(() => {
    const { candles = [] } = charts.at(-1) ?? {};
    expect(Number(candles.at(-1)?.close)).toBeCloseTo(2711, -1);
    const steps = candles.slice(1).map(({ time }, index) => time - candles[index]!.time);
    expect(new Set(steps)).toEqual(new Set([60_000]));
  }, 30_000);
});

it('reports an error while the exchange is down, and connects once it is back', async () => {
  await vi.waitFor(() => expect(connection().getConnectionState().isConnected).toBe(false), 30_000);
  await control.setScenario('hyperliquid', 'down');
  onTestFinished(async () => void (await control.setScenario('hyperliquid', 'normal')));
  await expect(enter({ source: 'wallet_root_mount' })).rejects.toThrow();
  expect(connection().getConnectionState().error).toBeNull();
  await expect(enter()).rejects.toThrow();
  expect(connection().getConnectionState()).toMatchObject({ isConnecting: false, error: expect.any(String) });
  await control.setScenario('hyperliquid', 'normal');
  await vi.waitFor(
    () => expect(connection().getConnectionState()).toMatchObject({ isConnected: true, error: null }),
    30_000,
  );
});

it('reads markets from the exchange alone while the terminal is switched off', async () => {
  const { PerpsController, RemoteFeatureFlagController } = wallet.Engine.context;
  const { EngineService } = await import('~/core/EngineService');
  const readName = async () => {
    EngineService.flushState();
    const markets = await PerpsController.getMarketDataWithPrices({ standalone: true });
    return markets.find(({ symbol }) => symbol === 'ETH')?.name;
  };
  expect(await readName()).toBe('Ethereum');
  const off = { enabled: false, minimumVersion: '0.0.1' };
  RemoteFeatureFlagController.setFlagOverride('perpsTerminalBackendEnabled', off);
  expect(await readName()).toBe('ETH');

  // A subscriber gets the new names as soon as the flag changes.
  await enter();
  const names: (string | undefined)[] = [];
  const note = (markets: PerpsMarketData[] | null) =>
    void names.push(markets?.find(({ symbol }) => symbol === 'ETH')?.name);
  onTestFinished(streams().marketData.subscribe({ callback: note }));
  await vi.waitFor(() => expect(names.at(-1)).toBe('ETH'));
  RemoteFeatureFlagController.removeFlagOverride('perpsTerminalBackendEnabled');
  EngineService.flushState();
  await vi.waitFor(() => expect(names.at(-1)).toBe('Ethereum'));
});

it('reads the names of the markets again after their back end was down', async () => {
  const { resetPerpsRestCacheForTests } = await import('@nembra/perps-controller');
  await control.setScenario('perps-terminal', 'down');
  onTestFinished(async () => void (await control.setScenario('perps-terminal', 'normal')));
  resetPerpsRestCacheForTests();
  await enter();
  const names: (string | undefined)[] = [];
  const note = (markets: PerpsMarketData[] | null) =>
    void names.push(markets?.find(({ symbol }) => symbol === 'ETH')?.name);
  onTestFinished(streams().marketData.subscribe({ callback: note }));
  await streams().marketData.refresh();
  expect(names.at(-1)).toBe('ETH');
  await control.setScenario('perps-terminal', 'normal');
  await vi.waitFor(() => expect(names.at(-1)).toBe('Ethereum'));
});
