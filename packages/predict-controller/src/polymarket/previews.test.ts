import { describe, expect, it } from 'vitest';
import { type OrderPreview, Side } from '../types/account';
import {
  buildBuyPreviewFromContext,
  calculateConservativeBuyMarketFee,
  calculateFees,
  getBuyAllInCostInCents,
  matchBuyOrder,
  matchSellOrder,
} from './previews';
import { getMinAmountReceivedWithSlippage, getTickSizeRoundConfig, roundOrderAmount, toBaseUnits } from './rounding';

const level = (price: number | string, size: number | string) => ({ price: String(price), size: String(size) });
const token = { marketId: '1', outcomeId: '0x1', outcomeTokenId: '7' };
const feeCollection = {
  enabled: true,
  nembraFee: 0.01,
  providerFee: 0.005,
  waiveList: ['free'],
  collector: '0xc0' as const,
  executors: [],
  permit2Enabled: true,
};

describe('amounts', () => {
  it.each([
    { amount: 10.07, decimals: 2, rounded: 10.07 },
    { amount: 1.005, decimals: 2, rounded: 1 },
    { amount: 0.1 + 0.2, decimals: 1, rounded: 0.3 },
    { amount: 4.35 * 100, decimals: 0, rounded: 435 },
    { amount: 33.333333333, decimals: 4, rounded: 33.3333 },
  ])('$amount with $decimals decimals is $rounded', ({ amount, decimals, rounded }) => {
    expect(roundOrderAmount({ amount, decimals })).toBe(rounded);
  });

  it('are whole millionths, also when doubles are inexact', () => {
    expect([12.5, 1.1, 0.000001, 4.35, 1e-7].map(toBaseUnits)).toEqual(['12500000', '1100000', '1', '4350000', '0']);
  });

  it.each([
    { tickSize: '0.0100', amount: 4 },
    { tickSize: 0.002, amount: 5 },
    { tickSize: '0.00001', amount: 6 },
  ])('have at most $amount decimals in a market with the tick $tickSize', ({ tickSize, amount }) => {
    expect(getTickSizeRoundConfig({ tickSize }).roundConfig.amount).toBe(amount);
  });

  it('need a valid tick', () => {
    expect(() => getTickSizeRoundConfig({ tickSize: undefined })).toThrow('Invalid Polymarket tick size: missing');
    expect(() => getTickSizeRoundConfig({ tickSize: 'x' })).toThrow('Invalid Polymarket tick size: x');
  });
});

describe('a book', () => {
  const asks = [level(0.6, 100), level('?', 50), level(0.5, 20)];
  it.each([
    { dollars: 5, shares: 10 },
    { dollars: 16, shares: 30 },
    { dollars: 70, shares: 120 },
    { dollars: 70.01, shares: undefined },
  ])('sells $shares shares for $dollars dollars, at the best price first', ({ dollars, shares }) => {
    const match = matchBuyOrder({ asks, dollarAmount: dollars });
    expect(match?.size).toBe(shares);
    if (match) expect(match.price).toBe(0.5);
  });

  it('buys all that is offered, also when sums of doubles are inexact', () => {
    const bids = [level(0.2, 0.1), level(0.3, 0.2)];
    expect(matchSellOrder({ bids, shareAmount: 0.3 }).size).toBeCloseTo(0.08);
    expect(() => matchSellOrder({ bids, shareAmount: 0.31 })).toThrow('not enough bids');
    expect(() => matchSellOrder({ bids: [], shareAmount: 1 })).toThrow('no order match');
  });
});

describe('a purchase', () => {
  const order = { side: Side.BUY, slippage: 0.05, maxAmountSpent: 10, minAmountReceived: 10.2, tickSize: 0.01 };

  it('asks for more shares than the dollars that it spends', () => {
    expect(getMinAmountReceivedWithSlippage(order)).toBe(10.01);
    expect(getMinAmountReceivedWithSlippage({ ...order, minAmountReceived: 20 })).toBe(19);
  });

  it('includes the highest fee that the market can charge between its best and its worst price', () => {
    const preview = { ...order, minAmountReceived: 32, slippage: 0.1 } as OrderPreview;
    const marketInfo = { fd: { r: 1, e: 2 } };
    // With this exponent the fee is highest at a third of a dollar.
    expect(calculateConservativeBuyMarketFee({ preview, marketInfo })).toBeCloseTo(30 * (2 / 9) ** 2, 5);
    expect(calculateConservativeBuyMarketFee({ preview, marketInfo: undefined })).toBe(0);
  });

  it('costs its amount and all fees, in whole cents', async () => {
    const serviceFeesPerDollar = await calculateFees({ feeCollection, marketId: '1', userBetAmount: 1 });
    const book = { asks: [level(0.5, 1000)], bids: [], tick_size: '0.01', neg_risk: false, timestamp: 1 };
    const context = { book: { ...book, min_order_size: 5 }, marketInfo: undefined, serviceFeesPerDollar };
    const preview = buildBuyPreviewFromContext({ ...token, size: 10.005, context })!;
    expect(preview).toMatchObject({ maxAmountSpent: 10, minAmountReceived: 20.01, fees: { totalFee: 0.15 } });
    expect(getBuyAllInCostInCents(preview)).toBe(1015);
  });

  it('has no fee in a market that is exempt', async () => {
    expect(await calculateFees({ feeCollection, marketId: 'free', userBetAmount: 10 })).toMatchObject({ totalFee: 0 });
  });
});
