/*
 * Pins the exact text and numbers that the price, size, order and display helpers produce, since a
 * digit too many or a wrong rounding changes what is sent or shown. The cases call pure functions
 * directly, without mocks, so they can run in any sequence. Order cases start from constant
 * objects and spread their own fields over them. Expected errors are compared through the shared
 * error codes.
 */
import { describe, expect, it } from 'vitest';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import {
  countSignificantFigures,
  formatHyperLiquidPrice,
  formatHyperLiquidSize,
  hasExceededSignificantFigures,
  roundToSignificantFigures,
} from './decimals';
import { formatFundingRate, formatPerpsFiat, formatPositionSize, PRICE_RANGES_UNIVERSAL } from './formatters';
import {
  buildOrdersArray,
  calculateOrderPriceAndSize,
  calculatePositionSize,
  computeChaseQuotePrice,
  computeScalePriceLadder,
  floorToSizeDecimals,
  getMaxAllowedAmount,
  splitScaleSizes,
  validateOrderPrecision,
} from './orderCalculations';

// Fractional prices keep at most five significant digits and at most 6 - szDecimals decimals:
// 0.0098765432 with szDecimals 0 stops at six decimals, 0.009877. Whole numbers such as 123456
// keep every digit.
it.each([
  { price: '42', szDecimals: 5, text: '42' },
  { price: 123456, szDecimals: 5, text: '123456' },
  { price: 65432.19, szDecimals: 5, text: '65432' },
  { price: 1234.567, szDecimals: 1, text: '1234.6' },
  { price: 12.345678, szDecimals: 3, text: '12.346' },
  { price: '0.0098765432', szDecimals: 0, text: '0.009877' },
  { price: 0.00001234, szDecimals: 0, text: '0.000012' },
  { price: 9.99999, szDecimals: 0, text: '10' },
  { price: 110.00000000000001, szDecimals: 2, text: '110' },
])('formats a price of $price with $szDecimals size decimals as $text', ({ price, szDecimals, text }) => {
  expect(formatHyperLiquidPrice({ price, szDecimals })).toBe(text);
});

// Unusable sizes give "0" instead of throwing, so callers have to refuse a zero themselves, as
// validateOrderPrecision does.
it.each([
  { size: 0.1 + 0.2, szDecimals: 5, text: '0.3' },
  { size: '1e-7', szDecimals: 8, text: '0.0000001' },
  { size: 'all', szDecimals: 2, text: '0' },
  { size: '1e999999999', szDecimals: 2, text: '0' },
])('formats a size of $size as $text', ({ size, szDecimals, text }) => {
  expect(formatHyperLiquidSize({ size, szDecimals })).toBe(text);
});

it('counts and cuts the digits of a typed number', () => {
  // Zeros just after the decimal point count, so 0.00123 has five digits, while trailing zeros do
  // not.
  expect(['0.00123', '1200', '$1,234.50', '0', 'x'].map(countSignificantFigures)).toEqual([5, 2, 5, 0, 0]);
  expect(['123456', '123.456', ''].map((text) => hasExceededSignificantFigures(text))).toEqual([false, true, false]);
  expect(['123.456789', '1.23456789', '0', '1e-7'].map((text) => roundToSignificantFigures(text))).toEqual([
    '123.46',
    '1.2346',
    '0',
    '0',
  ]);
  // The limit of 2 removes decimals only; digits before the point survive.
  expect(roundToSignificantFigures('123.4', 2)).toBe('123');
});

describe('an order', () => {
  const base = { isBuy: true, finalPositionSize: 2, currentPrice: 100, szDecimals: 2 } as const;
  // Slippage moves the price against the trader: 100 * (1 + 50 / 10000) = 100.5 for a buy. The
  // stop starts from its trigger, not from currentPrice: 90 * (1 - 0.1) = 81.
  it.each([
    { order: { orderType: 'market', maxSlippageBps: 50 }, price: '100.5' },
    { order: { orderType: 'market', maxSlippageBps: 50, isBuy: false }, price: '99.5' },
    { order: { orderType: 'market', maxSlippageBps: 0 }, price: '100' },
    { order: { orderType: 'limit', limitPrice: '98.123456' }, price: '98.123' },
    { order: { orderType: 'stop_market', triggerPrice: '90', isBuy: false, maxSlippageBps: 1000 }, price: '81' },
    { order: { orderType: 'take_profit_limit', triggerPrice: '120', limitPrice: '119' }, price: '119' },
  ] as const)('$order.orderType is priced at $price', ({ order, price }) => {
    expect(calculateOrderPriceAndSize({ ...base, ...order })).toMatchObject({
      formattedPrice: price,
      formattedSize: '2',
    });
  });

  // "0" is a non-empty string, so it passes the check for a missing trigger and fails the one for
  // a positive value.
  it.each([
    { order: { orderType: 'limit' }, code: 'ORDER_LIMIT_PRICE_REQUIRED' },
    { order: { orderType: 'stop_market' }, code: 'ORDER_TRIGGER_PRICE_REQUIRED' },
    { order: { orderType: 'stop_limit', triggerPrice: '0', limitPrice: '1' }, code: 'ORDER_TRIGGER_PRICE_POSITIVE' },
  ] as const)('$order is refused with $code', ({ order, code }) => {
    expect(() => calculateOrderPriceAndSize({ ...base, ...order })).toThrow(PERPS_ERROR_CODES[code]);
  });

  const sent = { assetId: 7, isBuy: true, formattedPrice: '103', formattedSize: '2', szDecimals: 2 } as const;

  it('is sent with its exits as reduce-only children', () => {
    const cloid = `0x${'ab'.repeat(16)}` as const;
    const { orders, grouping } = buildOrdersArray({
      ...sent,
      orderType: 'market',
      clientOrderId: cloid,
      takeProfitPrice: '120.12345',
      stopLossPrice: '90',
      stopLossSize: '1',
    });
    expect(grouping).toBe('normalTpsl');
    // Children take the opposite side. The take profit is a limit order at its own rounded trigger
    // and, without a size, copies the parent's 2. The stop loss executes at market, so its price
    // is 90 less the default 10% slippage, 81.
    expect(orders).toEqual([
      { a: 7, b: true, p: '103', s: '2', r: false, t: { limit: { tif: 'FrontendMarket' } }, c: cloid },
      {
        a: 7,
        b: false,
        p: '120.12',
        s: '2',
        r: true,
        t: { trigger: { isMarket: false, triggerPx: '120.12', tpsl: 'tp' } },
      },
      { a: 7, b: false, p: '81', s: '1', r: true, t: { trigger: { isMarket: true, triggerPx: '90', tpsl: 'sl' } } },
    ]);
  });

  it('is grouped with its stop loss when the take profit field is empty', () => {
    const order = { ...sent, orderType: 'market', takeProfitPrice: '', stopLossPrice: '90' } as const;
    // The two empty objects match any order, but the array length must be exactly two: the main
    // order and the stop loss.
    expect(buildOrdersArray(order)).toMatchObject({ grouping: 'normalTpsl', orders: [{}, {}] });
    expect(buildOrdersArray({ ...sent, orderType: 'limit', clientOrderId: '0x12' })).toMatchObject({ grouping: 'na' });
    // A malformed client id is left out, and the order is still built without it.
    expect(buildOrdersArray({ ...sent, orderType: 'limit', clientOrderId: '0x12' }).orders[0]).not.toHaveProperty('c');
  });

  it("is refused when a value becomes zero at the market's precision", () => {
    const { ORDER_TPSL_SIZE_INVALID, ORDER_PRICE_POSITIVE } = PERPS_ERROR_CODES;
    const check = (fields: object) => validateOrderPrecision({ szDecimals: 2, ...fields }).error;
    expect(check({ stopLossSize: '0.001' })).toBe(ORDER_TPSL_SIZE_INVALID);
    // With szDecimals 2 a price has at most four decimals, so 0.00001 is written as zero.
    expect(check({ stopLossPrice: '0.00001' })).toBe(ORDER_PRICE_POSITIVE);
    expect(check({ takeProfitPrice: '', stopLossPrice: '90' })).toBeUndefined();
  });
});

it('buys for at least the requested amount, and limits it to the balance', () => {
  // 100 / 30 rounds to 3.33, worth only 99.90, so one step of 0.01 is added.
  expect(calculatePositionSize({ amount: '100', price: 30, szDecimals: 2 })).toBe('3.34');
  expect(calculatePositionSize({ amount: '', price: 30, szDecimals: 2 })).toBe('0.00');
  // 0.57 * 100 is slightly below 57 in floating point; without the tolerance, the floor would lose
  // a whole step.
  expect([floorToSizeDecimals(0.57, 2), floorToSizeDecimals(0.579, 2)]).toEqual([0.57, 0.57]);
  const account = { spendableBalance: 100, assetPrice: 30, assetSzDecimals: 2, leverage: 10 };
  const most = getMaxAllowedAmount(account);
  // 100 * 10 buys 33.34 coins after rounding up, which need 100.02 of margin. That exceeds the
  // balance, so the amount drops by 1 to 999 before the buffer is taken off.
  expect(most).toBe(989);
  expect(getMaxAllowedAmount({ ...account, spendableBalance: 0 })).toBe(0);
  // A limit at twice the market price doubles the margin per coin, which roughly halves the
  // amount.
  expect(getMaxAllowedAmount({ ...account, orderType: 'limit', limitPrice: 60 })).toBe(494);
});

it("builds a scale order's prices, and sizes that add up to the whole", () => {
  expect(computeScalePriceLadder({ minPrice: 100, maxPrice: 110, count: 3 })).toEqual([100, 105, 110]);
  // 1 is 100 units of 0.01: each part gets 33, and the one left over goes to the first.
  expect(splitScaleSizes({ totalSize: 1, count: 3, szDecimals: 2 })).toEqual(['0.34', '0.33', '0.33']);
  const { ORDER_SCALE_SIZE_TOO_SMALL, ORDER_SCALE_COUNT_INVALID } = PERPS_ERROR_CODES;
  // 0.02 is two units, too few to give three parts one each.
  expect(() => splitScaleSizes({ totalSize: 0.02, count: 3, szDecimals: 2 })).toThrow(ORDER_SCALE_SIZE_TOO_SMALL);
  expect(() => computeScalePriceLadder({ minPrice: 1, maxPrice: 2, count: 1 })).toThrow(ORDER_SCALE_COUNT_INVALID);
});

// The tick at 100 is 0.01. In the first row 100.01 would meet the ask and trade at once, so the
// quote stays at the best bid; with an ask of 101 it can improve.
it.each([
  { book: { bestBid: 100, bestAsk: 100.01 }, isBuy: true, szDecimals: 4, quote: '100' },
  { book: { bestBid: 100, bestAsk: 101 }, isBuy: true, szDecimals: 4, quote: '100.01' },
  { book: { bestBid: 100, bestAsk: 101 }, isBuy: false, szDecimals: 4, quote: '100.99' },
  { book: { bestBid: 0.0098, bestAsk: 0.009801 }, isBuy: false, szDecimals: 0, quote: '0.009801' },
])('with $book, a chase order is priced at $quote', ({ book, quote, ...rest }) => {
  expect(computeChaseQuotePrice({ ...book, ...rest })).toBe(quote);
});

it('formats numbers for display', () => {
  const digits = { condition: () => true, significantDigits: 4, threshold: 0.000001 };
  expect(formatPerpsFiat('abc')).toBe('$---');
  // Amounts under a cent lose their sign, and negative zero shows as plain zero.
  expect([0, -0, 0.004, -0.004, 1234.5].map((value) => formatPerpsFiat(value, { ranges: [] }))).toEqual([
    '$0',
    '$0',
    '<$0.01',
    '<$0.01',
    '$1,234.5',
  ]);
  expect(formatPerpsFiat(1234.5, { ranges: [], stripTrailingZeros: false })).toBe('$1,234.50');
  expect([12345.678, 0.00123456].map((value) => formatPerpsFiat(value, { ranges: [digits] }))).toEqual([
    '$12,346',
    '$0.001235',
  ]);
  expect([12, 12.5].map((value) => formatPerpsFiat(value))).toEqual(['$12', '$12.50']);
  const prices = [123_456.7, 65_432, 2500.5, 1.23456, 0.0098765, 0.0000012345];
  expect(prices.map((value) => formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL }))).toEqual([
    '$123,457',
    '$65,432',
    '$2,500.5',
    '$1.2346',
    '$0.0098765',
    '$0.00000123',
  ]);
  expect([0.5, 100, '0.001234'].map((size) => formatPositionSize(size))).toEqual(['0.5', '100', '0.001234']);
  // Only zeros after a decimal point may be stripped, so 100 must not become 1.
  expect([formatPositionSize('1.5000', 2), formatPositionSize(3, 0), formatPositionSize(100, 0)]).toEqual([
    '1.5',
    '3',
    '100',
  ]);
  // The rate is a fraction: 0.0000125 is 0.00125%, rounded to four decimals. A tiny negative rate
  // shows no minus sign.
  expect([
    formatFundingRate(0.0000125),
    formatFundingRate(-1e-9),
    formatFundingRate(null, { showZero: false }),
  ]).toEqual(['0.0013%', '0.0000%', '']);
});
