import { expect, it } from 'vitest';
import { averageOver, type CryptoPriceUpdate } from './averageOver';

const run = (prices: [at: number, price: number, symbol?: string][]) => {
  const subscription = { windowMs: 1000, observations: [] as CryptoPriceUpdate[] };
  const means = prices.map(
    ([timestamp, price, symbol = 'btc']) => averageOver(subscription, { symbol, price, timestamp }).price,
  );
  return { means, kept: subscription.observations.length };
};

it('weights each price by the time for which it was valid within the window', () => {
  // 100 for 600 ms, then 200 for 200 ms; in the last case the window begins while 200 is valid.
  expect(
    run([
      [0, 100],
      [600, 200],
      [800, 300],
    ]).means,
  ).toEqual([100, 100, 125]);
  expect(
    run([
      [0, 100],
      [600, 200],
      [800, 300],
      [1700, 0],
    ]).means.at(-1),
  ).toBeCloseTo(290);
});

it('keeps coins apart, and drops prices from before the window', () => {
  expect(
    run([
      [0, 100],
      [100, 9000, 'eth'],
      [500, 300],
    ]).means,
  ).toEqual([100, 9000, 100]);
  const steady = Array.from({ length: 500 }, (_, index): [number, number] => [index * 250, 100]);
  expect(run(steady).kept).toBeLessThan(8);
});
