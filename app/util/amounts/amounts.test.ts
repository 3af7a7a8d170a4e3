import { BigNumber } from 'bignumber.js';
import { afterEach, expect, it } from 'vitest';
import { setLocale } from '~/locales/i18n';
import {
  formatAmount,
  formatAmountMaxPrecision,
  formatAmountWithLocaleSeparators,
  formatCompactUsd,
  formatFiat,
  formatSignedUsd,
  getPercentOf,
} from './index';

afterEach(() => setLocale('en'));

it.each([
  ['0', '0'],
  ['1.23456', '1.235'],
  ['123.456', '123.5'],
  ['1234.5', '1,235'],
  ['-1234.5', '-1,235'],
  ['0.0123456', '0.0123'],
  ['0.999999', '1'],
  ['0.00000123', '0.000001'],
  ['-0.0000001', '< 0.000001'],
])('shortens %s to %s', (amount, text) => {
  expect(formatAmount('en-US', new BigNumber(amount))).toBe(text);
});

it.each([
  ['en-US', '1234.56789', '1,234.56789'],
  ['de-DE', '1234.5', '1.234,5'],
  ['en-US', '-0.5', '-0.5'],
  ['en-US', '1e-18', '0.000000000000000001'],
  ['de-DE', '123456789012345678901.000000000000000001', '123.456.789.012.345.678.901,000000000000000001'],
])('in %s writes every digit of %s: %s', (locale, amount, text) => {
  expect(formatAmountMaxPrecision(locale, amount)).toBe(text);
});

it.each([
  ['1234.5', 'usd', undefined, '$1,234.50'],
  ['12', 'usd', undefined, '$12'],
  ['0', 'usd', undefined, '$0'],
  ['0.009', 'usd', undefined, '<$0.01'],
  ['0.004', 'usd', 4, '<$0.0100'],
  ['1234.5', 'jpy', 2, '¥1,235'],
  ['1234.4', 'krw', undefined, '₩1,234'],
  ['1234.56', 'idr', 2, 'Rp 1,235'],
  ['0.4', 'jpy', undefined, '<¥1'],
  ['1.5', 'kwd', 2, 'KWD 1.500'],
  ['3', 'xyz', undefined, '3 xyz'],
])('writes %s %s with %s digits as %s', (value, currency, digits, text) => {
  expect(formatFiat(new BigNumber(value), currency, digits).replace(/\s/g, ' ')).toBe(text);
});

it.each([
  ['en', '1234567.891', '1,234,567.891'],
  ['en', '1234.', '1,234.'],
  ['en', '.5', '0.5'],
  ['en', '+42', '42'],
  ['en', '-0.50', '-0.50'],
  ['en', '1,234.5', '1,234.5'],
  ['en', '', ''],
  ['de', '1234.5', '1.234,5'],
])('in %s the typed "%s" shows as "%s"', async (locale, typed, text) => {
  await setLocale(locale);
  expect(formatAmountWithLocaleSeparators(typed)).toBe(text);
});

it.each([
  [1234.5, '+$1,234.50'],
  ['-0.2', '-$0.20'],
  [-0, '$0.00'],
  [-0.001, '-<$0.01'],
  ['', '—'],
  ['1e999', '—'],
  [null, '—'],
])('writes the gain %j as %s', (value, text) => {
  expect(formatSignedUsd(value)).toBe(text);
});

it.each([
  ['en', 950, '$950'],
  ['en', 12.345, '$12.35'],
  ['en', 25_000, '$25K'],
  ['en', 999_994, '$999.99K'],
  ['en', 999_996, '$1M'],
  ['en', -2_640_000_000, '-$2.64B'],
  ['en', Number.NaN, '—'],
  ['de', 1_500_000, '1,5 Mio. $'],
])('in %s abbreviates %d dollars to %s', async (tag, value, text) => {
  await setLocale(tag);
  expect(formatCompactUsd(value).replace(/\s/g, ' ')).toBe(text);
});

it.each([
  { part: 4_999_999n, whole: 10_000_000n, percent: 50 },
  { part: 9_999_999n, whole: 10_000_000n, percent: 99 },
  { part: 10_000_000n, whole: 10_000_000n, percent: 100 },
  { part: 1n, whole: 10_000_000n, percent: 0 },
])('rounds $part of $whole to $percent %', ({ part, whole, percent }) => {
  expect(getPercentOf(part, whole)).toBe(percent);
});
