import { expect, it } from 'vitest';
import { isStockExchangeOpen } from './marketHours';

it.each([
  ['2026-12-28T14:29:00Z', false],
  ['2026-12-28T14:30:00Z', true],
  ['2026-07-01T19:59:00Z', true],
  ['2026-07-01T20:00:00Z', false],
  ['2026-12-27T16:00:00Z', false],
  // Thanksgiving, Good Friday in two years, Independence Day observed on Friday, Christmas on Monday, and Memorial Day.
  ['2026-11-26T16:00:00Z', false],
  ['2026-04-03T16:00:00Z', false],
  ['2027-03-26T16:00:00Z', false],
  ['2026-07-03T16:00:00Z', false],
  ['2022-12-26T16:00:00Z', false],
  ['2026-05-25T16:00:00Z', false],
  // New Year's Day on a Saturday is not observed on Friday.
  ['2027-12-31T16:00:00Z', true],
  ['2027-12-24T16:00:00Z', false],
])('at %s the stock exchange is open: %s', (time, isOpen) => {
  expect(isStockExchangeOpen(Date.parse(time))).toBe(isOpen);
});
