/*
 * Runs the mock exchange through trades, triggers and transfers, checking the balances, positions,
 * orders and fills that remain, and then attaches the mocks to a plain object in a controller's
 * place. The exchange tests get a new service each, so their sums start from 8,000 spendable and
 * 2,000 used margin. The controller test works on the shared instance instead, because that is the
 * one the mocks read.
 */
import { type PerpsController, type PerpsOrder, WebSocketConnectionState } from '@nembra/perps-controller';
import { beforeEach, expect, it, vi } from 'vitest';
import { applyE2EPerpsControllerMocks } from './applyE2EPerpsControllerMocks';
import { parseMockMaxLeverageFormatted } from './E2EControllerOverrides';
import { PerpsE2EMockService } from './PerpsE2EMockService';

let service: PerpsE2EMockService;
beforeEach(() => {
  service = new PerpsE2EMockService();
});

const buy = {
  symbol: 'BTC',
  isBuy: true,
  size: '0.1',
  orderType: 'market',
  leverage: 10,
  currentPrice: 45_000,
} as const;

it("takes a position's margin from the balance, and returns it with the profit", () => {
  // The margin is 0.1 × 45,000 / 10 = 450. It lowers the spendable balance from 8,000 to 7,550 and
  // raises the used margin from 2,000 to 2,450. The total stays at 10,000, so the fee shows in the
  // fill but not in the balance.
  service.mockPlaceOrder(buy);
  expect(service.mockAccount).toMatchObject({
    spendableBalance: '7550',
    withdrawableBalance: '7550',
    marginUsed: '2450',
    totalBalance: '10000.00',
  });
  expect(service.mockOrderFills).toMatchObject([{ fee: '2.50', direction: 'Open Long', price: '45000' }]);

  // The profit is (46,000 − 45,000) × 0.1 = 100. Closing then gives back 450 + 100, which takes
  // the spendable balance from 7,550 to 8,100.
  service.mockPushPrice('BTC', '46000');
  expect(service.mockPositions).toMatchObject([{ size: '0.1', unrealizedPnl: '100.00' }]);
  expect(service.mockClosePosition('BTC')).toEqual({ success: true, orderId: 'mock_close_2' });
  expect(service.mockAccount).toMatchObject({ spendableBalance: '8100', marginUsed: '2000', totalBalance: '10100' });
  expect(service.mockOrderFills.at(-1)).toMatchObject({ side: 'sell', pnl: '100.00', direction: 'Close Long' });
  expect(service.mockClosePosition('BTC')).toEqual({ success: false, error: 'Position not found' });
});

it('closes at a stop loss, which removes the take profit, and liquidates positions without margin', () => {
  service.mockPlaceOrder({ ...buy, isBuy: false });
  // The position is short, so its take profit lies below the entry price and its stop loss above
  // it, and both orders close it by buying.
  service.mockUpdatePositionTPSL({ symbol: 'BTC', takeProfitPrice: '40000', stopLossPrice: '46000' });
  expect(service.mockOrders.map(({ orderId, side }) => [orderId, side])).toEqual([
    ['tp_2', 'buy'],
    ['sl_3', 'buy'],
  ]);
  // The mark only has to reach the stop price. The loss is (45,000 − 46,000) × 0.1 = −100.
  service.mockPushPrice('BTC', '46000');
  expect(service.mockPositions).toEqual([]);
  expect(service.mockOrders).toEqual([]);
  expect(service.mockOrderFills.at(-1)).toMatchObject({ orderId: 'sl_3', pnl: '-100.00', direction: 'Close Short' });

  service.mockPlaceOrder(buy);
  expect(service.mockForceLiquidation('BTC')).toBe(false);
  // Counted before the price falls, to show that a liquidation adds no fill. At 100 the loss is
  // 44,900 × 0.1 = 4,490, far more than the margin of 450.
  const fills = service.mockOrderFills.length;
  service.mockPushPrice('BTC', '100');
  expect(service.mockPositions).toEqual([]);
  expect(service.mockOrderFills).toHaveLength(fills);
});

// `fills` lists marks at which the order is executed and `waits` marks at which it is not; the
// order's own price counts as reached. A stop loss that buys works the other way round from a
// plain buy, as it waits for the price to rise. A price that is not a number is never reached, not
// even by a mark of 0.
it.each([
  { order: { side: 'buy', price: '100' }, fills: [99, 100], waits: [101] },
  { order: { side: 'sell', price: '100' }, fills: [100, 101], waits: [99] },
  { order: { side: 'buy', price: '110', detailedOrderType: 'Stop Loss Limit' }, fills: [110, 111], waits: [109] },
  { order: { side: 'buy', price: '90', detailedOrderType: 'Take Profit Limit' }, fills: [89, 90], waits: [91] },
  { order: { side: 'buy', price: 'none' }, fills: [], waits: [0, 1] },
])('an order at $order.price ($order.side, $order.detailedOrderType)', ({ order, fills, waits }) => {
  // For the plain rows this is false, and spreading false adds no fields.
  const trigger = 'detailedOrderType' in order && { isTrigger: true, reduceOnly: true };
  const isFilledAt = (mark: number) => service.shouldFillLimitOrderAtMark({ ...order, ...trigger } as PerpsOrder, mark);
  expect(fills.map(isFilledAt)).toEqual(fills.map(() => true));
  expect(waits.map(isFilledAt)).toEqual(waits.map(() => false));
});

it('accepts and pays out dollars only up to the available amount', () => {
  for (const amount of ['0', '-5', 'abc', undefined])
    expect(service.mockDepositUSD(amount)).toEqual({ success: false });
  // Had a refused amount been booked, the next lines would fail: 8,000 + 500 leaves exactly 8,500
  // to withdraw, and one cent more is refused. The remaining total of 2,000 is the used margin.
  expect(service.mockDepositUSD('500')).toEqual({ success: true });
  expect(service.mockWithdraw({ amount: '8500.01' })).toEqual({ success: false, error: 'Insufficient balance' });
  expect(service.mockWithdraw({ amount: '8500' }).success).toBe(true);
  expect(service.mockAccount).toMatchObject({ spendableBalance: '0', totalBalance: '2000' });
});

it("replaces a controller's methods, which then looks connected and eligible", async () => {
  // The instance outlives a single test, so it is put back to its starting account first.
  PerpsE2EMockService.getInstance().reset();
  const state = { isEligible: false, lastError: 'offline', accountState: null };
  const getPositions = async () => ['real'];
  const controller = {
    state,
    getPositions,
    depositWithOrder: 'its own',
    getActiveProvider: () => ({ protocolId: 'hyperliquid' }),
    update: (change: (draft: object) => void) => change(state),
  };
  applyE2EPerpsControllerMocks(controller as unknown as PerpsController);
  // The overrides have no function for `depositWithOrder`, so the controller's own value stays and
  // no backup of it is made.
  expect(controller).toMatchObject({ _original_getPositions: getPositions, depositWithOrder: 'its own' });
  expect(controller).not.toHaveProperty('_original_depositWithOrder');
  expect(state).toMatchObject({ isEligible: true, lastError: null, accountState: { totalBalance: '10000.00' } });
  await expect(controller.getPositions()).resolves.toEqual([]);

  const provider = (controller as unknown as PerpsController).getActiveProvider();
  const listener = vi.fn();
  provider.subscribeToConnectionState?.(listener);
  // The state must not arrive during the subscription itself, only afterwards from a timer.
  expect(listener).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(listener.mock.calls).toEqual([[WebSocketConnectionState.Connected, 0]]));
  expect(provider.protocolId).toBe('hyperliquid');
  await expect(provider.getMarkets()).resolves.toMatchObject([{ name: 'BTC', maxLeverage: 40 }, {}, {}]);
  expect([' 25x ', 'x40', '3'].map(parseMockMaxLeverageFormatted)).toEqual([25, 40, 3]);
});
