import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { PerpsServiceContext, PerpsServiceState } from '../types/context';
import type { PerpsProvider } from '../types/provider';
import type { PerpsFeeResolution, PerpsMarketData, PerpsOrderParams, PerpsPosition } from '../types/records';
import { resetPerpsRestCacheForTests } from '../utils/coalescePerpsRestRequest';
import { EligibilityService } from './EligibilityService';
import { MarketDataService } from './MarketDataService';
import { describeClose, TradingService } from './TradingService';

const infrastructure = {
  logger: { error: vi.fn() },
  debugLogger: { log: () => {} },
  performance: { now: () => 0 },
  tracer: { trace: () => {}, endTrace: () => {}, setMeasurement: () => {} },
  metrics: { isEnabled: () => false, trackPerpsEvent: () => {} },
};
const state: PerpsServiceState = { lastUpdateTimestamp: 0, lastError: null, accountState: null };
const context: PerpsServiceContext = {
  tracingContext: { provider: 'hyperliquid', isTestnet: false },
  errorContext: { controller: 'PerpsController', method: 'test' },
  stateManager: { update: (change) => change(state), getState: () => state },
};
const fake = (methods: Partial<PerpsProvider>) => methods as PerpsProvider;
beforeEach(() => {
  resetPerpsRestCacheForTests();
  state.lastError = null;
});

describe('TradingService', () => {
  const order: PerpsOrderParams = { symbol: 'ETH', isBuy: true, size: '1', orderType: 'market' };
  const reportOrderToDataLake = async () => {};

  it('gives each order its own discount, and lets a close pass an order that waits for its signature', async () => {
    const service = new TradingService(infrastructure);
    const discounts = [10, 20];
    service.setControllerDependencies({
      rewardsIntegrationService: { resolveFee: async () => ({ discountBips: discounts.shift(), source: 'rewards' }) },
    });
    const seen: string[] = [];
    let installed: PerpsFeeResolution | undefined;
    const signatures: (() => void)[] = [];
    const provider = fake({
      setUserFeeResolution: (resolution) => {
        installed = resolution;
      },
      async placeOrder({ size }) {
        seen.push(`${size} at ${installed?.discountBips}`);
        await new Promise<void>((resolve) => signatures.push(resolve));
        return { success: true };
      },
      closePosition: async () => ({ success: true }),
    });
    const place = (size: string) =>
      service.placeOrder({ provider, context, reportOrderToDataLake, params: { ...order, size } });
    const placed = [place('1'), place('2')];
    await vi.waitFor(() => expect(signatures).toHaveLength(1));
    const close = { provider, context, reportOrderToDataLake, params: { symbol: 'ETH' } };
    expect(await service.closePosition(close)).toEqual({ success: true });
    expect(seen).toEqual(['1 at 10']);
    signatures[0]?.();
    await vi.waitFor(() => expect(signatures).toHaveLength(2));
    signatures[1]?.();
    await Promise.all(placed);
    expect(seen).toEqual(['1 at 10', '2 at 20']);
    expect(installed).toBeUndefined();
  });

  it('registers each order that may be filled later for notifications, also a changed one and a limit close', async () => {
    const notifyOfOrder = vi.fn();
    const service = new TradingService({ ...infrastructure, notifyOfOrder });
    const provider = fake({
      placeOrder: async () => ({ success: true, orderId: '1' }),
      editOrder: async () => ({ success: true, orderId: '2' }),
      closePosition: async () => ({ success: true, orderId: '3' }),
    });
    const limit = { ...order, orderType: 'limit' as const, price: '2400' };
    await service.placeOrder({ provider, context, reportOrderToDataLake, params: limit });
    await service.editOrder({ provider, context, params: { orderId: '1', newOrder: { ...limit, size: '2' } } });
    const getPositions = async () => [{ symbol: 'ETH', size: '-0.5' }] as PerpsPosition[];
    const close = { symbol: 'ETH', orderType: 'limit' as const, price: '2300' };
    await service.closePosition({
      provider,
      context: { ...context, getPositions },
      reportOrderToDataLake,
      params: close,
    });
    const common = { symbol: 'ETH', isBuy: true, orderType: 'limit', isTestnet: false };
    expect(notifyOfOrder.mock.calls).toEqual([
      [{ ...common, orderId: '1', size: '1' }],
      [{ ...common, orderId: '2', size: '2' }],
      [{ ...common, orderId: '3', size: '0.5' }],
    ]);
  });

  it('cancels the orders it could read but not the exits of positions, and reports a partial failure', async () => {
    const service = new TradingService(infrastructure);
    const open = [
      { orderId: '1', symbol: 'ETH' },
      { orderId: '2', symbol: 'ETH', isPositionTpsl: true },
      { orderId: '4', symbol: 'ETH', isPositionTpsl: false, isTrigger: true, reduceOnly: true },
    ];
    const getOpenOrders = vi.fn().mockRejectedValueOnce(new Error('A DEX is down')).mockResolvedValue(open);
    const cancelOrder = vi.fn(async () => ({ success: true }));
    const result = await service.cancelOrders({
      provider: fake({ cancelOrder }),
      params: { cancelAll: true },
      context: { ...context, getOpenOrders },
      withStreamPause: (operation) => operation(),
    });
    expect(result).toMatchObject({ success: true, successCount: 1, failureCount: 1 });
    expect(cancelOrder).toHaveBeenCalledExactlyOnceWith({ orderId: '1', symbol: 'ETH' });
    const named = await service.cancelOrders({
      provider: fake({ cancelOrder }),
      params: { orderIds: ['2', '3'] },
      context: { ...context, getOpenOrders },
      withStreamPause: (operation) => operation(),
    });
    expect(named.results).toMatchObject([
      { orderId: '2', success: true },
      { orderId: '3', success: false },
    ]);
  });

  it.each([
    { size: undefined, filledSize: '2', expected: { close_percentage: 100, close_type: 'full' } },
    { size: '0.5', filledSize: '0.5', expected: { close_percentage: 25, close_type: 'partial' } },
    { size: '0.5', filledSize: '0.2', expected: { is_partially_filled: true, direction: 'short' } },
    { size: '0.5', filledSize: '0', expected: { is_partially_filled: false } },
  ])('describes a close of $size with $filledSize filled', ({ size, filledSize, expected }) => {
    expect(describeClose({ position: { size: '-2' }, params: { size }, result: { filledSize } })).toMatchObject(
      expected,
    );
  });
});

describe('MarketDataService', () => {
  it("shares one answer, and filters it by each caller's start time", async () => {
    const service = new MarketDataService(infrastructure);
    const getOrders = vi.fn(async () => [{ timestamp: 1 }, { timestamp: 5 }] as never);
    const provider = fake({ getOrders, getCurrentAccountId: async () => 'eip155:1:0x1' });
    const read = (startTime?: number) => service.getOrders({ provider, context, params: { startTime } });
    const answers = await Promise.all([read(3), read()]);
    expect(answers.map((orders) => orders.length)).toEqual([1, 2]);
    answers[1]?.pop();
    expect(await read()).toHaveLength(2);
    expect(getOrders).toHaveBeenCalledOnce();
    await service.getOrders({ provider, context, params: { limit: 1 } });
    expect(getOrders).toHaveBeenCalledTimes(2);
  });

  it('keeps the balance when an answer is empty, and stores no error for an aborted request', async () => {
    const service = new MarketDataService(infrastructure);
    const nothing = fake({
      getAccountState: async () => null as never,
      fetchHistoricalCandles: () => Promise.reject(Object.assign(new Error('left'), { name: 'AbortError' })),
    });
    const candles = { provider: nothing, context, symbol: 'ETH', interval: '1m' as never };
    await expect(service.fetchHistoricalCandles(candles)).rejects.toThrow('left');
    expect(state.lastError).toBeNull();
    await expect(service.getAccountState({ provider: nothing, context })).rejects.toThrow('received null');
    expect(state).toMatchObject({ accountState: null, lastError: expect.stringContaining('received null') });
  });

  it.each([
    { name: 'all sources have', expected: ['BTC exchange', 'xyz:GOLD exchange'] },
    { name: 'the terminal knows while the exchange is down', isDown: true, expected: ['BTC terminal'] },
    { name: 'only the terminal has', isWhole: true, expected: ['BTC terminal'] },
    {
      name: 'the terminal told of before a switch',
      isWhole: true,
      isCurrent: false,
      expected: ['BTC exchange', 'xyz:GOLD exchange'],
    },
  ])('lists markets that $name', async ({ isWhole = false, isCurrent = true, isDown = false, expected }) => {
    const row = (symbol: string, price: string) => ({ symbol, price }) as PerpsMarketData;
    const fetchGlobalSnapshot = async () => [row('BTC', 'terminal'), row('xyz:BAD', 'terminal')];
    const service = new MarketDataService({ ...infrastructure, terminalMarketService: { fetchGlobalSnapshot } });
    const globalSnapshot = {
      request: { provider: 'hyperliquid', network: 'mainnet', enabledDexes: ['main'] } as const,
      isWhole,
      isCurrent: () => isCurrent,
      isMarketAllowed: (symbol: string) => symbol !== 'xyz:BAD',
    };
    const getMarketDataWithPrices = async () => {
      if (isDown) throw new Error('The exchange is down');
      return [row('BTC', 'exchange'), row('xyz:GOLD', 'exchange')];
    };
    const rows = await service.getMarketDataWithPrices({
      provider: fake({ getMarketDataWithPrices }),
      context: { ...context, globalSnapshot: globalSnapshot as never },
    });
    expect(rows.map(({ symbol, price }) => `${symbol} ${price}`)).toEqual(expected);
  });
});

it('does not mark a market as new when the terminal has a category for it', async () => {
  const row = (symbol: string) => ({ symbol, isHip3: true, isNewMarket: true }) as PerpsMarketData;
  const fetchMetadata = async () => new Map([['xyz:TSLA', { marketType: 'stock' as const }]]);
  const service = new MarketDataService({ ...infrastructure, terminalMarketService: { fetchMetadata } as never });
  const provider = fake({ getMarketDataWithPrices: async () => [row('xyz:TSLA'), row('xyz:ODD')] });
  const rows = await service.getMarketDataWithPrices({ provider, context });
  expect(rows.map(({ isNewMarket }) => isNewMarket)).toEqual([false, true]);
});

it.each([
  { location: 'US-NY', blockedRegions: ['US'], isEligible: false },
  { location: 'CA-ON', blockedRegions: ['CA-ON'], isEligible: false },
  { location: 'CA-QC', blockedRegions: ['CA-ON'], isEligible: true },
  { location: 'UNKNOWN', blockedRegions: ['US', 'GB'], isEligible: true },
])('in $location, with $blockedRegions blocked, trading is allowed: $isEligible', async ({ isEligible, ...where }) => {
  expect(await new EligibilityService().checkEligibility(where)).toBe(isEligible);
});
