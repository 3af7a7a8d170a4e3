import type { Order, Quote, QuoteError } from '@nembra/on-ramp-sdk';
import { expect, it } from 'vitest';
import { findSaleObstacle, fitAmount, getShare } from './amount/readSaleAmount';
import { isOtherSale } from './checkout/isOtherSale';
import { recommendCustomAction, sortQuotes } from './quotes/sortQuotes';

const quoteOf = (id: string, amountOut: number) => ({ provider: { id }, amountOut }) as Quote;
const quotes = [quoteOf('a', 90), { error: true, message: '' } as QuoteError, quoteOf('b', 95), quoteOf('c', 97)];
const sorted = [
  { sortBy: '1', ids: ['b', 'a'] },
  { sortBy: '2', ids: ['c', 'b', 'a'] },
];
const action = { buy: { providerId: 'z' } };

it.each([
  { past: [], recommended: 'b', actionOf: 'z' },
  { past: ['a'], recommended: 'a', actionOf: undefined },
  { past: ['gone'], recommended: 'b', actionOf: 'z' },
])('recommends $recommended to a user who has bought from $past', ({ past, recommended, actionOf }) => {
  const orders = sortQuotes(quotes, sorted, past);
  expect(orders.quotesByPriceWithoutError.map(({ provider }) => provider.id)).toEqual(['c', 'b', 'a']);
  // A provider that the service does not rank comes last.
  expect(orders.quotesByReliabilityWithoutError.map(({ provider }) => provider.id)).toEqual(['b', 'a', 'c']);
  expect(orders.recommendedQuote?.provider.id).toBe(recommended);
  expect(recommendCustomAction([action], orders.recommendedQuote, past)?.buy.providerId).toBe(actionOf);
});

const coin = { balance: 100n, feeWei: 10n, hasCoinsForFee: true, isCoin: true };
const token = { ...coin, isCoin: false };
it.each([
  [{ ...coin, units: 90n }, undefined],
  [{ ...coin, units: 91n }, 'too_much_with_fee'],
  [{ ...coin, units: 101n }, 'too_much'],
  [{ ...token, units: 100n }, undefined],
  [{ ...token, units: 100n, hasCoinsForFee: false }, 'no_fee'],
  [{ ...token, units: 100n, balance: undefined }, undefined],
])('for the sale %o, reports the obstacle %s', (sale, obstacle) => {
  expect(findSaleObstacle(sale)).toBe(obstacle);
});

it('leaves the fee when all of a native coin is sold, and nothing of any other token', () => {
  expect([getShare(100, coin), getShare(100, token), getShare(25, coin)]).toEqual([90n, 100n, 25n]);
});

it.each([
  ['0.123456789', 6, '0.123456'],
  ['1.', 6, '1.'],
  ['1.50', 2, '1.50'],
  ['7.9', 0, '7'],
])('fits %s into %i decimals as %s', (typed, decimals, fitted) => {
  expect(fitAmount(typed, decimals)).toBe(fitted);
});

it.each([
  { sold: '0.5', isOther: false },
  { sold: 0.49999, isOther: false },
  { sold: '0.6', isOther: true },
  { sold: '0.5', of: '/currencies/crypto/1/0xB0', isOther: true },
])('for a request of 0.5, treats a returned sale of $sold as another one: $isOther', ({ sold, of, isOther }) => {
  const order = { cryptoAmount: sold, cryptoCurrency: { id: of ?? '/currencies/crypto/1/0xa0' } } as Order;
  expect(isOtherSale(order, { amountIn: 0.5, cryptoId: '/currencies/crypto/1/0xA0' })).toBe(isOther);
});
