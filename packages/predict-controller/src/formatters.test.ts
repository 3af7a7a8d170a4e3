/*
 * Compares formatted texts with exact expectations, first in a table of edge cases and then in
 * German. The locale is shared by the whole module, so the German test changes it and a hook sets
 * it back.
 */
import { setFigureLocale } from '@nembra/primitives';
import { afterEach, expect, it } from 'vitest';
import {
  calculateNetAmount,
  formatCents,
  formatCurrencyValue,
  formatPercentage,
  formatPositionSize,
  formatPredictUnrealizedPnLStringParts,
  formatPrice,
  formatPriceWithSubscriptNotation,
  getRecurrence,
} from './formatters';

// Without this, German formatting would carry over into tests that run later.
afterEach(() => setFigureLocale('en'));

// The first column is computed while the table is built, before a test runs, so these texts use
// the locale set at load. It also serves as the test's name.
it.each<[shown: string | undefined, expected: string | undefined]>([
  [formatPercentage('abc'), '0%'],
  [formatPercentage(99, { truncate: true }), '>99%'],
  [formatPercentage(0.4, { truncate: true }), '<1%'],
  [formatPercentage(98.6, { truncate: true }), '99%'],
  [formatPercentage(33.3333), '33.33%'],
  [formatPercentage(-0.001), '0%'],
  [formatPrice('none'), '$0.00'],
  [formatPrice(0.105), '$0.11'],
  [formatPrice(1234.5), '$1,234.50'],
  [formatPrice(2.999), '$3'],
  [formatPrice(0.25, { maximumDecimals: 1 }), '$0.3'],
  [formatPriceWithSubscriptNotation(0), '—'],
  [formatPriceWithSubscriptNotation(1.5), '$1.50'],
  [formatPriceWithSubscriptNotation(1.5, 'xyz'), '1.50 XYZ'],
  [calculateNetAmount({ totalFiat: '10', bridgeFeeFiat: '2.5', networkFeeFiat: '1' }), '6.5'],
  [calculateNetAmount({ totalFiat: '10', bridgeFeeFiat: 'x' }), '0'],
  [calculateNetAmount({ totalFiat: '1', networkFeeFiat: '2' }), '0'],
  [formatPositionSize(0.5), '0.5000'],
  [formatPositionSize(2.999), '3'],
  [formatPositionSize(-0.00001), '0'],
  [formatCurrencyValue(-5), '$5.00'],
  [formatCurrencyValue(-5, { showSign: true }), '-$5.00'],
  [formatCurrencyValue(-0.004, { showSign: true }), '$0.00'],
  [formatCurrencyValue(Number.POSITIVE_INFINITY), undefined],
  [Object.values(formatPredictUnrealizedPnLStringParts({ cashUpnl: 5, percentUpnl: 12.5 })).join(), '+$5.00,+12.5%'],
  [Object.values(formatPredictUnrealizedPnLStringParts({ cashUpnl: -5, percentUpnl: -3 })).join(), '-$5.00,-3%'],
  [formatCents(0.415), '41.5¢'],
  [formatCents(Number.NaN), ''],
  [getRecurrence([{ id: '1', recurrence: 'Annually' }]), 'yearly'],
  [getRecurrence([{ id: '1', recurrence: '5m' }]), 'none'],
])('%s', (shown, expected) => {
  expect(shown).toBe(expected);
});

// The formatters are called after the switch, inside the test, so that they pick up the new
// locale.
it('formats numbers in the language of the app', () => {
  setFigureLocale('de');
  const written = [
    formatPrice(1234.5),
    formatPrice('none'),
    formatPercentage(33.3333),
    formatPercentage(99.5, { truncate: true }),
    formatCents(0.415),
    formatPositionSize(0.5),
    formatPredictUnrealizedPnLStringParts({ cashUpnl: -5, percentUpnl: 12.5 }).percent,
  ];
  // German swaps the separators and puts the currency and percent signs last, but the cent sign
  // stays attached and the shares keep four decimals.
  const texts = ['1.234,50 $', '0,00 $', '33,33 %', '>99 %', '41,5¢', '0,5000', '+12,5 %'];
  // Intl may put a non-breaking space before a sign; turning white space into plain spaces lets
  // the expected texts be typed normally.
  expect(written.map((text) => text.replace(/\s/g, ' '))).toEqual(texts);
});
