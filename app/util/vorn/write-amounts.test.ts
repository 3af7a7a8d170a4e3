/*
 * Checks separators, signs, 18 decimals and the unit's name in two locales.
 */
import { expect, it, vi } from 'vitest';

it.each([
  ['en', '+1234.5 VORN', '+1,234.5 VORN'],
  ['de', '−1234.567 U', '−1.234,567 USDT'],
  ['de', '0.000000000000000001 VORN', '0,000000000000000001 VORN'],
  ['de', '-- VORN', '-- VORN'],
])('in "%s" writes %s as %s', async (locale, text, written) => {
  // Without this, later rows would reuse the module bound to the first locale.
  vi.resetModules();
  vi.doMock('~/locales/i18n', () => ({ locale }));
  expect((await import('./write-amounts')).writeNumberOf(text)).toBe(written);
});
