import { expect, it } from 'vitest';
import { getKeypadDecimalPlaces, toKeypadString, toPercentKeypadString } from './keypad';

it.each([
  { price: 50_000, decimals: 2, text: '50000' },
  { price: 1000, decimals: 2, text: '1000' },
  { price: 150, decimals: 3, text: '150' },
  { price: 1.5, decimals: 5, text: '1.5' },
  { price: 0.0123, decimals: 7, text: '0.0123' },
  { price: 0.001, decimals: 8, text: '0.001' },
  { price: 1e-11, decimals: 15, text: '0.00000000001' },
  { price: -1, decimals: 2, text: '0' },
  { price: Number.POSITIVE_INFINITY, decimals: 2, text: '0' },
])('$price has $decimals decimals on the keypad', ({ price, decimals, text }) => {
  expect([getKeypadDecimalPlaces(price), toKeypadString(price)]).toEqual([decimals, text]);
});

it('formats a percentage with at most two decimals', () => {
  expect([5.5, 10, 7.555].map(toPercentKeypadString)).toEqual(['5.5', '10', '7.55']);
});
