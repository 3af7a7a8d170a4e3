/*
 * Checks the joined provider against two simulated exchanges, one registered as 'hyperliquid' and
 * the other as 'myx'. The tests cover the routing of orders, joined reads, partial failure and the
 * undoing of a half-made subscription. The exchanges are started once and shared, so a fault
 * switched on in one test has to be switched off again, while each test creates new traders.
 */
import { controlWorld, startLocalWorld } from 'local-world';
import { describe, expect, it, vi } from 'vitest';
import { startExchange } from '../hyperliquid/testSetUp';
import type { PerpsProvider } from '../types/provider';
import type { PerpsPosition, PerpsProviderId } from '../types/records';
import { AggregatedPerpsProvider } from './AggregatedPerpsProvider';

const [here, there] = [
  startExchange({ startLocalWorld, controlWorld }),
  startExchange({ startLocalWorld, controlWorld }),
];

/** Two exchanges of the same kind; the second is registered under another provider's id. */
async function createBoth() {
  const [one, other] = [await here.createTrader(), await there.createTrader()];
  // New mocks on each call, so a test counts only its own errors.
  const infrastructure = { logger: { error: vi.fn() }, debugLogger: { log: vi.fn() } };
  const provider = new AggregatedPerpsProvider({
    providers: new Map<PerpsProviderId, PerpsProvider>([
      ['hyperliquid', one.provider],
      ['myx', other.provider],
    ]),
    defaultProvider: 'hyperliquid',
    infrastructure,
  });
  const order = { symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'market' } as const;
  return { provider, order, ...infrastructure };
}

describe('AggregatedPerpsProvider', () => {
  it('sends each order to the requested provider, and reads from all of them', async () => {
    const { provider, order } = await createBoth();
    // This order names no provider, so it goes to the default one.
    expect(await provider.placeOrder(order)).toMatchObject({ success: true, providerId: 'hyperliquid' });
    const positions: PerpsPosition[][] = [];
    const leave = provider.subscribeToPositions({ callback: (list) => positions.push(list) });
    expect(await provider.placeOrder({ ...order, size: '0.2', providerId: 'myx' })).toMatchObject({
      providerId: 'myx',
    });
    // Both reads are expected in the order of the provider map.
    const both = [
      { size: '0.4', providerId: 'hyperliquid' },
      { size: '0.2', providerId: 'myx' },
    ];
    expect(await provider.getPositions()).toMatchObject(both);
    // Pushed updates may arrive later than the answer to the order, and earlier reports may lack
    // one provider, so the last report is checked again and again until it fits.
    await vi.waitFor(() => expect(positions.at(-1)).toMatchObject(both));
    const account = await provider.getAccountState();
    expect(Object.keys(account.subAccountBreakdown ?? {})).toEqual(['hyperliquid', 'myx']);
    expect(Number(account.totalBalance)).toBeGreaterThan(1_990);
    // ETH is listed once for each provider.
    expect((await provider.getMarkets()).filter(({ name }) => name === 'ETH')).toHaveLength(2);

    const limit = { ...order, orderType: 'limit', price: '2000', providerId: 'myx' } as const;
    const { orderId = '' } = await provider.placeOrder(limit);
    const cancelled = await provider.cancelOrders([{ orderId, symbol: 'ETH', providerId: 'myx' }]);
    expect(cancelled).toMatchObject({ successCount: 1, failureCount: 0 });
    // There is one ETH position at each provider, so a single call closes two.
    expect(await provider.closePositions({ symbols: ['ETH'] })).toMatchObject({ successCount: 2, failureCount: 0 });
    leave();
    expect(await provider.disconnect()).toEqual({ success: true });
  });

  it('fails to read positions only when every provider fails', async () => {
    const { provider, order } = await createBoth();
    // The position is opened at 'myx', the provider that keeps working at first, so the partial
    // answer has something to show.
    await provider.placeOrder({ ...order, providerId: 'myx' });
    await here.run('failDex', { dex: '', isFailing: true });
    expect(await provider.getPositions()).toMatchObject([{ providerId: 'myx' }]);
    // With `mustBeComplete` one failing provider is enough to reject the read.
    await expect(provider.getPositions({ mustBeComplete: true })).rejects.toThrow();
    await there.run('failDex', { dex: '', isFailing: true });
    await expect(provider.getPositions()).rejects.toThrow();
    await expect(provider.getAccountState()).rejects.toThrow();
    for (const exchange of [here, there]) await exchange.run('failDex', { dex: '', isFailing: false });
  });

  it('ends all subscriptions when one provider cannot be subscribed to', async () => {
    const { logger } = await createBoth();
    const { provider } = await here.createTrader();
    const broken = {
      ...provider,
      subscribeToPrices: () => {
        throw new Error('deaf');
      },
    } as unknown as PerpsProvider;
    // The working provider comes first in the map, so that a live subscription exists when the
    // second one throws.
    const aggregated = new AggregatedPerpsProvider({
      providers: new Map<PerpsProviderId, PerpsProvider>([
        ['hyperliquid', provider],
        ['myx', broken],
      ]),
      defaultProvider: 'hyperliquid',
      infrastructure: { logger, debugLogger: { log: () => {} } },
    });
    // The error is thrown at once, not through a promise, so the call is wrapped in a function.
    expect(() => aggregated.subscribeToPrices({ symbols: ['ETH'], callback: () => {} })).toThrow('deaf');
    expect(logger.error).toHaveBeenCalledOnce();
    // Asks the exchange itself, and repeats until the ending has reached it.
    await vi.waitFor(async () => expect(await here.run('countSubscriptions', {})).toBe(0));
  });
});
