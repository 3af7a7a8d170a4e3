import { expect, it } from 'vitest';
import { getFontSizeForInputLength } from './getFontSizeForInputLength';
import { type KeypadKey, pressKey } from './pressKey';

it.each([
  ['007', 2, '7'],
  ['.5.09', 2, '0.50'],
  ['1.5', 0, '15'],
])('the keys %s with %i decimals give %s', (keys, decimals, text) => {
  expect([...keys].reduce((so, key) => pressKey(so, key as KeypadKey, decimals), '')).toBe(text);
});

it('shrinks a long amount', () => {
  const sizes = [10, 11, 12, 13, 18, 19, 24, 25, 32, 33].map(getFontSizeForInputLength);
  expect(sizes).toEqual([60, 48, 48, 32, 32, 24, 24, 18, 18, 12]);
});
