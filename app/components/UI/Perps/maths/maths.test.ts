import type { PerpsOrderBook, PerpsTriggerOrder } from '@nembra/perps-controller';
import { describe, expect, it } from 'vitest';
import { foretellPosition } from './liquidation';
import {
  getIncrementalMarginInsufficientBalanceError,
  getMaxOrderAmount,
  getMinimumAtWorstPrice,
  getWorthOfStep,
} from './orderAmounts';
import { calculateEstimatedSlippageBps, percentToBps, resolvePerpsMaxSlippageBps } from './slippage';
import {
  calculatePercentageForPrice,
  calculatePriceForRoE,
  calculateRoEForPrice,
  formatRoEPercentageDisplay,
  getPerpsOrderTpSlWarnings,
  getReturnAt,
  hasTPSLValuesChanged,
  lacksStopLoss,
  sanitizePercentageInput,
  toExitPrice,
  validateTPSLPrices,
} from './tpsl';

const long = { direction: 'long', currentPrice: 100 } as const;
const short = { direction: 'short', currentPrice: 100 } as const;

describe('take profit and stop loss', () => {
  it.each([
    ['110', true, false, { ...long, leverage: 10 }, '100.00'],
    ['95', true, false, { ...long, leverage: 10 }, '0.00'],
    ['95', true, true, { ...long, leverage: 10 }, '-50.00'],
    ['$95', false, false, { ...long, leverage: 10 }, '-50.00'],
    ['105', false, false, { ...short, leverage: 2 }, '-10.00'],
    ['', true, false, long, ''],
  ])('a price of %s gives, for a take profit %s, editing %s', (price, isProfit, isEditing, basis, roe) => {
    expect(calculateRoEForPrice(price, isProfit, isEditing, basis)).toBe(roe);
  });

  it.each([
    { size: '0.2', percent: -15 },
    { size: '-0.2', percent: 15 },
  ])('a position of $size closed 5 % below its entry price returns $percent %', ({ size, percent }) => {
    const position = { size, entryPrice: '100', leverage: { type: 'isolated', value: 3 } } as const;
    expect(getReturnAt(95, position)).toBeCloseTo(percent);
  });

  it.each([
    [25, true, { ...short, leverage: 5 }, '95'],
    [-25, false, { ...short, leverage: 5 }, '105'],
    [-250, false, { ...long, leverage: 2 }, '1'],
    [10, true, { ...long, currentPrice: 0.0000004, leverage: 1 }, '0.00000044'],
    [10, true, { direction: 'long' as const }, ''],
  ])('a return of %s percent, for a take profit %s, at %o', (roe, isProfit, basis, price) => {
    expect(calculatePriceForRoE(roe, isProfit, basis)).toBe(price);
  });

  it('a preset gives the exact price of a cheap coin, not the formatted one', () => {
    const basis = { direction: 'long', currentPrice: 0.00051, leverage: 3 } as const;
    expect(toExitPrice(calculatePriceForRoE(-10, false, basis))).toBe('0.000493');
    expect(toExitPrice('')).toBeUndefined();
  });

  it('reports an exit on the wrong side, and the price that it is compared with', () => {
    const order = { direction: 'long', takeProfitPrice: '105', stopLossPrice: '40', marketPrice: 100 } as const;
    expect(
      getPerpsOrderTpSlWarnings({ ...order, orderType: 'limit', limitPrice: '110', liquidationPrice: 50 }),
    ).toEqual({
      doesStopLossRiskLiquidation: true,
      isTakeProfitPriceInvalid: true,
      isStopLossPriceInvalid: false,
      tpslPriceType: 'entry',
      stopLossPriceType: 'current',
    });
    // The market has passed the limit, so this stop loss would sell again at once.
    const passed = { ...order, orderType: 'limit', limitPrice: '110', stopLossPrice: '102' } as const;
    expect(getPerpsOrderTpSlWarnings(passed).isStopLossPriceInvalid).toBe(true);
    expect(getPerpsOrderTpSlWarnings({ ...passed, marketPrice: 120 })).toMatchObject({
      isStopLossPriceInvalid: false,
      stopLossPriceType: 'entry',
    });
    expect(getPerpsOrderTpSlWarnings({ ...order, orderType: 'market' })).toMatchObject({
      isTakeProfitPriceInvalid: false,
      tpslPriceType: 'current',
    });
    expect(validateTPSLPrices('105', '99', long)).toBe(true);
    expect(validateTPSLPrices('105', '99', short)).toBe(false);
  });

  it.each([
    { position: { size: '-0.8' }, parts: [], isLacking: true },
    { position: { size: '-0.8' }, parts: ['0.7'], isLacking: true },
    { position: { size: '-0.8' }, parts: ['0.7', '0.1'], isLacking: false },
    { position: { size: '0.8', stopLossPrice: '90' }, parts: [], isLacking: false },
  ])('$position with stop losses for $parts is partly unprotected: $isLacking', ({ position, parts, isLacking }) => {
    const stopLossOrders = parts.map((size) => ({ size }) as PerpsTriggerOrder);
    expect(lacksStopLoss({ ...position, stopLossOrders })).toBe(isLacking);
  });

  it('reads prices with a dollar sign and grouping', () => {
    expect(calculatePercentageForPrice('$1,100', true, { currentPrice: 1000, direction: 'long' })).toBe('10.00');
    expect(calculatePercentageForPrice('$1,100', true, { currentPrice: 1000, direction: 'short' })).toBe('-10.00');
    expect(hasTPSLValuesChanged(['1,000', ''], ['1000', undefined])).toBe(false);
  });

  it.each([
    ['12.345678', '12.34567', null],
    ['12.34567', '12.345678', '12.34567'],
    ['1.2.3', undefined, null],
    ['—5', undefined, '-5'],
    ['--5', '-5', '-5'],
  ])('typing %s as a percentage after %s gives %s', (text, previous, clean) => {
    expect(sanitizePercentageInput(text, previous)).toBe(clean);
  });

  it.each([
    ['-', true, '-'],
    ['7.5', false, '+ 7.50'],
    ['-20', false, '- 20'],
    ['abc', false, ''],
  ])('shows %s, editing %s, as %s', (text, isEditing, shown) => {
    expect(formatRoEPercentageDisplay(text, isEditing)).toBe(shown);
  });
});

describe('slippage', () => {
  const level = (price: string, size: string) => ({ price, size }) as PerpsOrderBook['asks'][number];
  const orderBook = {
    midPrice: '100',
    asks: [level('100', '5'), level('odd', '9'), level('101', '10')],
    bids: [level('101', '50')],
  };
  it.each([
    [1000, true, 50],
    [2000, true, null],
    [1000, false, 0],
    [0, true, null],
  ])('for %s dollars, buying %s, is %s basis points', (sizeUsd, isBuy, bps) => {
    expect(calculateEstimatedSlippageBps({ orderBook, sizeUsd, isBuy })).toBe(bps);
  });

  it('has a larger default for stop orders, unless the user has chosen a value', () => {
    const stop = { orderType: 'stop_market', maxSlippageBps: 300 } as const;
    expect(resolvePerpsMaxSlippageBps({ ...stop, maxSlippageSource: 'default' })).toBe(1000);
    expect(resolvePerpsMaxSlippageBps({ ...stop, maxSlippageSource: 'user_configured' })).toBe(300);
    expect([2.5, 0.123, 1.005].map(percentToBps)).toEqual([250, 12, 101]);
  });
});

describe('amounts', () => {
  const form = { type: 'market', direction: 'long', leverage: 10 } as const;
  const market = { marketPrice: 100, szDecimals: 2, maxLeverage: 40, spendableBalance: 100, slippageBps: 300 };
  it.each([
    [form, 990],
    [{ ...form, type: 'limit' as const, limitPrice: '50' }, 990],
    [{ ...form, type: 'stop_market' as const, triggerPrice: '110' }, 960],
    [{ ...form, leverage: 0 }, 0],
  ])('%o allows up to %s dollars', (order, most) => {
    expect(getMaxOrderAmount({ form: order, ...market })).toBe(most);
  });

  it('the minimum of a market sale is based on its worst price', () => {
    const order = { minimumOrderAmount: 10, type: 'market', slippageBps: 300 } as const;
    expect(getMinimumAtWorstPrice({ ...order, direction: 'long' })).toBe(10);
    expect(getMinimumAtWorstPrice({ ...order, direction: 'short' })).toBe(10.31);
  });

  it('the minimum order is one size step', () => {
    expect(getWorthOfStep({ price: 100_000, szDecimals: 5 })).toBe(1);
    // An order of ten dollars would be rounded up to a whole coin.
    expect(getWorthOfStep({ price: 100_000, szDecimals: 0 })).toBe(100_000);
  });

  it.each([
    [{ spendableBalance: 80 }, 'This takes 100.00 dollars, and 80.00 are available.'],
    [{ spendableBalance: Number.NaN }, 'This takes 100.00 dollars, and 0.00 are available.'],
    [{ spendableBalance: 100 }, ''],
    [{ spendableBalance: 0, reduceOnly: true }, ''],
  ])('an order enlarged by 500 dollars at 5x, with %o', (change, error) => {
    const edit = { editedNotionalUsd: 1500, currentNotionalUsd: 1000, leverage: 5 };
    expect(getIncrementalMarginInsufficientBalanceError({ ...edit, ...change })).toBe(error);
  });
});

it('a reduced position keeps its liquidation price, and a flipped one gets that of a new position', () => {
  const position = {
    size: '2',
    leverage: { type: 'isolated', value: 10, rawUsd: '-180' },
  } as Parameters<typeof foretellPosition>[0]['position'];
  const order = { position, isBuy: false, price: 100, leverage: 10, maxLeverage: 50 };
  const fresh = { ...order, position: undefined };
  const priceOf = (one: Parameters<typeof foretellPosition>[0]) => foretellPosition(one)?.liquidationPrice ?? 0;
  expect(priceOf({ ...order, size: 1 })).toBeCloseTo(180 / 1.98, 6);
  expect(priceOf({ ...order, size: 3 })).toBeCloseTo(priceOf({ ...fresh, size: 1 }), 6);
});
