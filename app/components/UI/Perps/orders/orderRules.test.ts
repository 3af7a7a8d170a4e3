/*
 * Checks the order rules with small tables of cases, and then the texts that the details, the list
 * and the history build from the same order. Most cases spread their changes over one shared base
 * order, so each row names only what differs from an open, unfilled limit buy.
 */
import type { PerpsOrder } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import { transformOrdersToTransactions } from '../history/transforms';
import { getOrderDetailTexts } from './orderDetailTexts';
import { getOrderListDisplay } from './orderDisplay';
import { determineMakerStatus, inferTriggerConditionKey, isLimitOrderEditable, willFlipPosition } from './orderRules';

const order: PerpsOrder = {
  orderId: '1',
  symbol: 'ETH',
  side: 'buy',
  orderType: 'limit',
  size: '2',
  originalSize: '2',
  remainingSize: '2',
  filledSize: '0',
  price: '100',
  status: 'open',
  timestamp: 0,
};

// A price equal to the other side of the book would trade at once, so it does not wait: a long at
// 100 meets the ask of 100. A limit of "0" and a missing ask both give false.
it.each([
  ['long', '99.9', 100, true],
  ['long', '100', 100, false],
  ['short', '100', 101, false],
  ['short', '100.5', 101, true],
  ['long', '0', 100, false],
  ['long', '99', undefined, false],
] as const)(
  'a %s order with limit %s and best ask %s waits in the book: %s',
  (direction, limitPrice, bestAsk, isMaker) => {
    // The bid stays at 100 in every case, which is why a short at 100 fails and one at 100.5
    // waits.
    const book = { bestAsk, bestBid: 100, symbol: 'ETH' };
    expect(determineMakerStatus({ orderType: 'limit', limitPrice, direction, ...book })).toBe(isMaker);
  },
);

// A remaining size of 1.5 out of 2 counts as partly filled, although filledSize still says "0".
it.each([
  [{}, true],
  [{ filledSize: '0.5' }, false],
  [{ remainingSize: '1.5' }, false],
  [{ isTrigger: true }, false],
  [{ isSynthetic: true }, false],
  [{ status: 'canceled' }, false],
])('an order with %o can be changed: %s', (changes, isEditable) => {
  expect(isLimitOrderEditable({ ...order, ...changes })).toBe(isEditable);
});

// The last two rows have no type, and their price of "0" is unusable, so the side alone decides.
it.each([
  ['Stop Market', 'buy', 'above'],
  ['Take Profit Limit', 'buy', 'below'],
  [undefined, 'sell', 'above'],
  [undefined, 'buy', 'below'],
] as const)('a trigger order (%s) to %s waits for a price %s its trigger', (detailedOrderType, side, where) => {
  const key = inferTriggerConditionKey({ detailedOrderType, side, triggerPrice: '100', price: '0' });
  expect(key).toBe(`perps.order_details.price_${where}`);
});

it('only a larger market order flips a position', () => {
  const buy = { isBuy: true, orderType: 'market' } as const;
  // The position is short 1: buying 2 leaves a long of 1, while buying 1 merely closes it.
  const flips = (size: string, changes = {}) => willFlipPosition({ size: '-1' }, { ...buy, size, ...changes });
  expect([flips('2'), flips('1'), flips('2', { orderType: 'limit' }), flips('2', { reduceOnly: true })]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

it('describes a triggered market order as "Market", even if it contains a price', () => {
  const texts = getOrderDetailTexts(
    { ...order, detailedOrderType: 'Take Profit Market', takeProfitPrice: '0' },
    undefined,
  );
  expect(texts).toMatchObject({ priceText: 'Market', originalSizeInUSDText: '$---', takeProfitPriceText: undefined });
});

it('names no size of 0 for a stop loss of the whole position', () => {
  // "0.0" is neither empty nor equal to the text "0", so the size has to be read as a number to be
  // recognised as zero.
  const exit = { ...order, size: '0.0', originalSize: '0.0', reduceOnly: true, isPositionTpsl: true };
  expect(getOrderDetailTexts(exit, 100)).toMatchObject({ originalSizeInUSDText: 'Whole position' });
  expect(getOrderListDisplay(exit)).toMatchObject({ description: 'Whole position' });
  expect(transformOrdersToTransactions([exit], new Map())).toMatchObject([{ subtitle: 'Whole position' }]);
});
