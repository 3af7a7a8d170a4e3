import type { PerpsOrder, PerpsPosition } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import {
  buildDisplayOrdersWithSyntheticTpsl,
  getOrderListDisplay,
  getPositionListDisplay,
  normalizeMarketDetailsOrders,
} from './orderDisplay';

const order: PerpsOrder = {
  orderId: '7',
  symbol: 'BTC',
  side: 'buy',
  orderType: 'limit',
  size: '0.02',
  originalSize: '0.02',
  filledSize: '0',
  remainingSize: '0.02',
  price: '94500',
  status: 'open',
  timestamp: 1,
};
const exit: PerpsOrder = {
  ...order,
  orderId: '8',
  side: 'sell',
  isTrigger: true,
  reduceOnly: true,
  triggerPrice: '105000',
  detailedOrderType: 'Take Profit Market',
};
const position: PerpsPosition = {
  symbol: 'BTC',
  size: '-0.5',
  entryPrice: '96000',
  positionValue: '48000',
  unrealizedPnl: '-27.1',
  marginUsed: '2400',
  leverage: { type: 'isolated', value: 20 },
  liquidationPrice: null,
  maxLeverage: 40,
  returnOnEquity: '-0.041',
  cumulativeFunding: { allTime: '0', sinceOpen: '0', sinceChange: '0' },
  takeProfitCount: 0,
  stopLossCount: 0,
};

it("lists an order's future exits after it, except those already placed", () => {
  const parent = { ...order, takeProfitPrice: '105000', stopLossPrice: '90000.0' };
  const ids = (orders: PerpsOrder[]) => buildDisplayOrdersWithSyntheticTpsl(orders).map(({ orderId }) => orderId);
  expect(ids([parent, order])).toEqual(['7', '7-synthetic-tp', '7-synthetic-sl', '7']);
  expect(ids([parent, { ...exit, parentOrderId: '7' }])).toEqual(['7', '7-synthetic-sl', '8']);
  expect(buildDisplayOrdersWithSyntheticTpsl([parent])[2]).toMatchObject({
    side: 'sell',
    triggerPrice: '90000',
    detailedOrderType: 'Stop Market',
  });
});

it.each([
  { what: 'the exit of the whole position', changes: { side: 'buy', originalSize: '0.5' }, isListed: false },
  { what: 'the exit of a part', changes: { side: 'buy', originalSize: '0.2' }, isListed: true },
  { what: 'one of another side', changes: { originalSize: '0.5' }, isListed: true },
  { what: 'one bound to the position', changes: { isPositionTpsl: true }, isListed: false },
  { what: 'an order that opens', changes: { reduceOnly: false }, isListed: true },
] as const)('the orders of a market include $what: $isListed', ({ changes, isListed }) => {
  const listed = normalizeMarketDetailsOrders({ orders: [{ ...exit, ...changes }], existingPosition: position });
  expect(listed.length > 0).toBe(isListed);
});

it('formats the rows of positions and orders', () => {
  const texts = (display: object) => Object.values(display).slice(0, 4);
  expect(texts(getPositionListDisplay(position))).toEqual(['BTC 20x short', '0.5 BTC', '$48,000', '-$27.10 (-4.1%)']);
  expect(texts(getOrderListDisplay(order))).toEqual(['Limit long', '0.02 BTC', '$94,500', 'Limit price']);
  expect(texts(getOrderListDisplay({ ...exit, originalSize: '1.23456' }))).toEqual([
    'Closes long · Take profit market',
    '1.23456 BTC',
    '$105,000',
    'Trigger price',
  ]);
  const stop = { ...exit, side: 'buy', reduceOnly: false, detailedOrderType: 'Stop Limit' } as const;
  expect(getOrderListDisplay(stop).title).toBe('Long · Stop limit');
  expect(texts(getOrderListDisplay({ ...order, orderType: 'market', price: '0' })).slice(2)).toEqual([
    'Market',
    'Market price',
  ]);
});
