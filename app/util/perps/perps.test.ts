import { PERPS_ERROR_CODES } from '@nembra/perps-controller';
import { afterEach, expect, it, vi } from 'vitest';
import { setLocale } from '~/locales/i18n';
import {
  formatDateSection,
  formatFundingRate,
  formatPercentage,
  formatPerpsFiat,
  formatPerpsFunds,
  formatPerpsPrice,
  formatPnl,
  formatPositionSize,
  formatProOrderCardTimestamp,
  formatVolume,
  handlePerpsError,
  PRICE_RANGES_UNIVERSAL,
  translatePerpsError,
} from './index';

afterEach(async () => {
  vi.useRealTimers();
  await setLocale('en');
});

it.each([
  ['en', ['$12,500', '$12.50', '<$0.01', '$2500.5', '-$1,234.50', '+2.50%', '0.0013%', '1234.5', '$1.25B', '$12K']],
  [
    'de',
    [
      '12.500 $',
      '12,50 $',
      '<0,01 $',
      '2500,5 $',
      '-1.234,50 $',
      '+2,50 %',
      '0,0013 %',
      '1234,5',
      '1,25 Mrd. $',
      '12 Tsd. $',
    ],
  ],
  [
    'tr',
    ['$12.500', '$12,50', '<$0,01', '$2500,5', '-$1.234,50', '+%2,50', '%0,0013', '1234,5', '$1,25 Mr', '$12 bin'],
  ],
])('formats numbers in %s', async (tag, texts) => {
  await setLocale(tag);
  const written = [
    formatPerpsFiat(12_500, { ranges: PRICE_RANGES_UNIVERSAL }),
    formatPerpsFiat(12.5),
    formatPerpsFiat(0.001),
    formatPerpsPrice('2500.5', { szDecimals: 4 }),
    formatPnl(-1234.5),
    formatPercentage(2.5),
    formatFundingRate(0.0000125),
    formatPositionSize(1234.5),
    formatVolume(1.25e9),
    formatVolume(12_345),
  ];
  expect(written.map((text) => text.replace(/\s/g, ' '))).toEqual(texts);
});

it.each([
  [65_000, { szDecimals: 5 }, '$65000'],
  ['2500.456', { szDecimals: 4 }, '$2500.5'],
  ['2500.456', { szDecimals: 4, includeCurrencySymbol: false }, '2500.5'],
  [65_000.5, {}, '$65,001'],
  ['0.00051234', {}, '$0.00051234'],
  ['none', { szDecimals: 2 }, '$---'],
  [Number.POSITIVE_INFINITY, {}, '$---'],
])('writes the price %s with %o as %s', (price, options, text) => {
  expect(formatPerpsPrice(price, options)).toBe(text);
});

it.each([
  [103.5, '+$103.50'],
  ['-1234.5', '-$1,234.50'],
  [-0.001, '$0.00'],
  ['none', '$---'],
])('writes the profit %s as %s', (amount, text) => {
  expect(formatPnl(amount)).toBe(text);
});

it.each([
  [500.006, '$500'],
  [100.3 - 60.1, '$40.20'],
  ['1242.715981', '$1,242.71'],
])('never rounds funds of %s up', (dollars, text) => {
  expect(formatPerpsFunds(dollars)).toBe(text);
});

it('names the days of a history by the calendar, not by hours', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 6, 0, 5) });
  const days = [new Date(2026, 2, 6), new Date(2026, 2, 5, 0, 1), new Date(2026, 2, 4, 23, 59)];
  expect(days.map((day) => formatDateSection(day.getTime()))).toEqual(['Today', 'Yesterday', 'Mar 4']);
  expect(formatProOrderCardTimestamp(new Date(2026, 2, 5, 14, 7, 9).getTime())).toBe('05 Mar 26 • 14:07:09');
  expect(formatProOrderCardTimestamp(Number.NaN)).toBe('');
});

it.each([
  [undefined, 'Own words.'],
  [new Error(PERPS_ERROR_CODES.TOKEN_NOT_SUPPORTED), 'Unknown is not supported for perps.'],
  [new Error('Order must have minimum value of $10'), "This is below the exchange's smallest order."],
  [
    new Error('Insufficient balance for HIP-3 order. Required: 12.00 USDC on xyz DEX, Available: 0.00 USDC.'),
    'There is not enough free margin for this order.',
  ],
  [
    new Error('No liquidity available for market order. asset=4'),
    'Nobody trades at this price right now, so nothing was filled. Try a smaller size or another price.',
  ],
  [
    new Error('Order rejected due to price more aggressive than oracle while at open interest cap'),
    'This market is full: the exchange takes no new positions here for now.',
  ],
  [new Error('Order price too far from oracle'), 'This price is too far from the market.'],
  // The exchange's client reports a lost connection with this message.
  [
    new Error('Unknown HTTP request error: fetch failed: no route to host'),
    'There is no connection to the exchange. Try again in a moment.',
  ],
  [new Error('0xdead: an odd answer'), 'Own words.'],
  [{ odd: true }, 'Own words.'],
])('has a text for the user for %s', (error, text) => {
  expect(handlePerpsError({ error, fallbackMessage: 'Own words.' })).toBe(text);
});

it('returns an unknown message unchanged', () => {
  expect(translatePerpsError(new Error('0xdead: an odd answer'))).toBe('0xdead: an odd answer');
  expect(translatePerpsError('toString')).toBe('toString');
  expect(translatePerpsError(7)).toBe(handlePerpsError({ error: undefined }));
});
