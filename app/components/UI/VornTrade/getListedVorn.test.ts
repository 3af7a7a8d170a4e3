/*
 * Checks list-price conversion for fractional prices, trailing zeros and a missing price.
 */
import { expect, it } from 'vitest';
import { getListedVorn } from './getListedVorn';

it.each([
  ['0.5', '20'],
  ['4', '2.5'],
  ['0.12500000', '80'],
  [undefined, undefined],
])('at the price %s, 10 USDT buy %s VORN', (vornPriceUsdt, vorn) => {
  // Scaling by ten keeps BigInt whole: 2.5 becomes 25 * 10^17.
  const raw = getListedVorn(10_000_000n, { vornPriceUsdt, vornDecimals: 18, usdtDecimals: 6 });
  expect(raw).toBe(vorn && BigInt(Number(vorn) * 10) * 10n ** 17n);
});
