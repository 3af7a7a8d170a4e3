/*
 * Checks the text and colour of price changes, including tiny, zero and unreadable values, and the
 * fallback icon for categories.
 */
import { expect, it } from 'vitest';
import { formatPercentChange, getCategoryIconName } from './percentChange';

it.each([
  ['2.5', '+2.50%', 'success-default'],
  [-0.001, '-0.00%', 'error-default'],
  [0, '0.00%', 'text-alternative'],
  ['abc', undefined, 'text-alternative'],
  ['', undefined, 'text-alternative'],
])('formats the change %s as %s', (value, changeLabel, changeTextColor) => {
  expect(formatPercentChange(value)).toEqual({ ...(changeLabel && { changeLabel }), changeTextColor });
});

// Plain objects inherit "toString", so a lookup without the own-key check would return a function
// here.
it('has an icon for every category, even an unknown one', () => {
  expect(['pre-ipo', 'bonds', 'toString'].map(getCategoryIconName)).toEqual(['Rocket', 'Coin', 'Coin']);
});
