import { PERPS_ERROR_CODES } from '@nembra/perps-controller';
import { afterEach, expect, it, vi } from 'vitest';
import {
  formatDateSection,
  formatPerpsPrice,
  formatPnl,
  formatProOrderCardTimestamp,
  handlePerpsError,
  translatePerpsError,
} from './index';

afterEach(() => vi.useRealTimers());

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
  // The exchange's client says so of a line that is lost on a phone.
  [
    new Error('Unknown HTTP request error: fetch failed: no route to host'),
    'There is no connection to the exchange. Try again in a moment.',
  ],
  [new Error('0xdead: an odd answer'), 'Own words.'],
  [{ odd: true }, 'Own words.'],
])('tells the user of %s', (error, text) => {
  expect(handlePerpsError({ error, fallbackMessage: 'Own words.' })).toBe(text);
});

it('gives an unknown message back to who knows what to make of it', () => {
  expect(translatePerpsError(new Error('0xdead: an odd answer'))).toBe('0xdead: an odd answer');
  expect(translatePerpsError('toString')).toBe('toString');
  expect(translatePerpsError(7)).toBe(handlePerpsError({ error: undefined }));
});
