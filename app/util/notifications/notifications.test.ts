/*
 * Checks the texts written for amounts and dates, and that stored values keep their type. The
 * cases sit at the edges where rounding or the choice of format changes the result.
 */
import { TEST_TIME } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { STORAGE_IDS } from '~/constants/notifications';
import { formatAmount, formatMenuItemDate, getUsdAmount, qxStorage } from './index';

// 999999 / 1e6 rounds to 1.00, so the larger unit wins over 1000K. 999.999 is below 1000 before
// rounding and therefore gets no unit, though it ends as 1,000.
it.each([
  { number: 1000, text: '1K' },
  { number: 1234567, text: '1.23M' },
  { number: 999_999, text: '1M' },
  { number: 999, text: '999' },
  { number: 5, text: '5' },
  { number: 999.999, options: { decimalPlaces: 2 }, text: '1,000' },
  { number: '0.123456', options: { shouldEllipse: true }, text: '0.1235...' },
  { number: '0.5', options: { shouldEllipse: true }, text: '0.5' },
])('writes $number as $text', ({ number, options, text }) => {
  expect(formatAmount(number, options)).toBe(text);
});

// 10^15 smallest units with 18 decimals are 0.001 of a whole unit, and 0.001 * 2000 = 2.
it('values an amount by the price of a whole unit', () => {
  expect(getUsdAmount('1000000000000000', '18', '2000')).toBe('2');
  expect(getUsdAmount('1000000000000000', '18', undefined)).toBe('');
});

it('writes the time for today and yesterday, and the date for older ones', () => {
  vi.setSystemTime(TEST_TIME);
  // Months count from 0 in `Date`, hence the subtraction. The dates are built in local time, so
  // 09:05 is expected in whatever time zone the test runs.
  const at = (month: number, day: number, year = 2025) => new Date(year, month - 1, day, 9, 5);
  expect([at(6, 10), at(6, 9), at(3, 3), at(3, 3, 2023)].map((date) => formatMenuItemDate(date))).toEqual([
    '09:05',
    expect.stringContaining('Yesterday'),
    'Mar 3',
    'Mar 3, 2023',
  ]);
  expect(formatMenuItemDate('no date')).toBe('No date');
  vi.useRealTimers();
});

// Storage holds text, so the number and the boolean test the conversion by key: false must not
// come back as the string "false".
it.each([
  { key: STORAGE_IDS.QX_FCM_TOKEN, value: 'a token' },
  { key: STORAGE_IDS.PUSH_NOTIFICATIONS_PROMPT_COUNT, value: 2 },
  { key: STORAGE_IDS.REQUEST_PERMISSION_GRANTED, value: false },
  { key: STORAGE_IDS.NOTIFICATIONS_SETTINGS, value: { hasTurnedOffOnce: true } },
])('reads back the value stored under $key', ({ key, value }) => {
  qxStorage.saveLocal(key, value);
  expect(qxStorage.getLocal(key)).toEqual(value);
});
