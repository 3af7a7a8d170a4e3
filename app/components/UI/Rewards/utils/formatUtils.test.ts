/*
 * Pins down the texts the formatters produce, mostly at their edges: time that has run out, month
 * ends, unusual links, rounding and signs.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import {
  formatCompactValue,
  formatDateRemaining,
  formatPercentChange,
  formatTimeRemaining,
  formatUrl,
  parseCaip19,
} from './formatUtils';

afterEach(() => vi.useRealTimers());

it.each([
  { left: 2 * 1440 + 5, text: '2d 5m' },
  { left: 1440 + 180, text: '1d 3h' },
  { left: 0.9, text: null },
  { left: -60, text: null },
])('says "$text" for $left minutes', ({ left, text }) => {
  // The clock stands still, so no time passes between working out the end date and formatting it.
  // The 0.9 minutes left hold no whole minute, hence null.
  vi.useFakeTimers();
  expect(formatTimeRemaining(new Date(Date.now() + left * 60_000))).toBe(text);
});

it.each([
  { now: '2027-01-01T00:00:00Z', end: '2027-01-01T00:00:00Z', text: null },
  { now: '2027-01-01T00:00:00Z', end: '2027-01-01T00:00:30Z', text: '1min' },
  { now: '2027-01-01T00:00:00Z', end: '2027-01-01T01:00:00Z', text: '1h' },
  { now: '2027-01-31T10:00:00Z', end: '2027-02-28T10:00:00Z', text: '1mo' },
  { now: '2027-01-31T10:00:00Z', end: '2027-02-28T09:00:00Z', text: '27d 23h' },
  { now: '2027-01-01T00:00:00Z', end: '2028-02-05T00:00:00Z', text: '1y 1mo' },
  { now: '2027-01-01T00:00:00Z', end: '2027-01-02T00:30:00Z', text: '1d 30min' },
  { now: '2027-01-01T00:00:00Z', end: 'never', text: null },
])('from $now to $end is $text', ({ now, end, text }) => {
  // A month after 31 January is cut back to 28 February at the same hour. An end one hour earlier
  // is therefore not yet a month away and reads "27d 23h". The text "never" gives an invalid date,
  // which counts as no time left.
  expect(formatDateRemaining(end, now)).toBe(text);
});

it.each([
  ['`https://WWW.Example.com/path?query`', 'www.example.com'],
  ['https://vornel.example@evil.example:8443/x', 'evil.example'],
  ['https://vornel.example@bücher.example/x', 'bücher.example'],
  ['https://evil.example\\@vornel.example/', 'evil.example'],
  ['ipfs://bafy/1', 'ipfs://bafy/1'],
  ['example.com/a?b', 'example.com/a'],
  [undefined, ''],
])('shows %s as %s', (link, text) => {
  // For web links only the host remains, without user name, port or path, and a backslash ends the
  // host just as a slash does. Text that does not parse as a URL loses its query but keeps its
  // path.
  expect(formatUrl(link)).toBe(text);
});

describe('figures', () => {
  it.each([
    [1_500_000, undefined, '1.5M'],
    [999_999, undefined, '1000K'],
    [-2_340, undefined, '-2.34K'],
    [-0.001, undefined, '-0'],
    [1234.5678, { maximumFractionDigits: 1 }, '1.2K'],
  ])('%s', (value, options, text) => expect(formatCompactValue(value, options)).toBe(text));

  it('returns the colour of a gain, a loss and neither', () => {
    // The sign is chosen after rounding to two decimals, so 0.001 becomes 0.00 and gets none.
    expect([18.4, -3.456, 0.001].map(formatPercentChange)).toEqual(['+18.40%', '-3.46%', '0.00%']);
  });
});

it('reads asset ids', () => {
  expect(parseCaip19('eip155:1/erc20:0xAb')).toEqual({ namespace: 'eip155', chainId: '1', assetReference: '0xAb' });
  expect(parseCaip19('eip155:1')).toBe(false);
});
