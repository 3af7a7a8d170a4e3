/*
 * Tries isReturnTo on pairs where the second URL starts with the first, so the outcome depends
 * only on the characters around the point where the return URL ends.
 */
import { expect, it } from 'vitest';
import { isReturnTo } from './addresses';

it.each([
  ['vornel://pay', 'vornel://pay?order=7', true],
  ['vornel://pay', 'vornel://payout', false],
  ['https://a.example', 'https://a.example.org', false],
  ['https://a.example', 'https://a.example&@thief.example/', false],
  ['vornel://pay?order=7', 'vornel://pay?order=7&paid=1', true],
  ['vornel://pay?order=7', 'vornel://pay?order=77', false],
  ['vornel://pay?order=', 'vornel://pay?order=7', true],
])('for the return URL %s, %s is a return: %s', (returnUrl, url, isReturn) => {
  expect(isReturnTo(returnUrl, url)).toBe(isReturn);
});
