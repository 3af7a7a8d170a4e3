/*
 * Checks how the buy price and the middle price of a share fall back from the socket's book to the
 * last prices read, and then to the price on the token.
 */
import { expect, it } from 'vitest';
import { getPredictBuyPrice, getPredictMidPrice } from './priceRules';

const token = { id: 'yes', price: 0.5 };
/**
 * The other token comes first, so taking the first entry instead of matching the id would give
 * 0.9.
 */
const results = [
  { marketId: '', outcomeId: '', outcomeTokenId: 'no', entry: { buy: 0.9, sell: 0.9 } },
  { marketId: '', outcomeId: '', outcomeTokenId: 'yes', entry: { buy: 0.62, sell: 0.58 } },
];

it.each([
  { from: 'the socket', book: { bestBid: 0.4, bestAsk: 0.44 }, results, buy: 0.44, middle: 0.42 },
  { from: 'the last prices where nobody sells', book: { bestBid: 0.4, bestAsk: 0 }, results, buy: 0.62, middle: 0.6 },
  { from: 'its market where nothing else is known', buy: 0.5, middle: 0.5 },
  { from: 'nowhere', of: { id: 'yes', price: Number.NaN }, buy: undefined, middle: undefined },
])('uses the price of a share from $from', ({ of = token, book, results: known, buy, middle }) => {
  expect(getPredictBuyPrice(of, book, known)).toBe(buy);
  const found = getPredictMidPrice(of, book, known);
  expect(found === undefined ? found : Number(found.toFixed(6))).toBe(middle);
});
