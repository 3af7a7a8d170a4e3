/*
 * Compares the texts that the English and German formatters return with expected ones, and checks
 * how a shared helper treats amounts under a threshold.
 */
import { formatWithThreshold } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { createFormatters } from './index';

const english = createFormatters({ locale: 'en' });
const german = createFormatters({ locale: 'de' });

// The formatter calls run while the table is built, before any case starts. The longest money
// amount is passed as text because a number would round its cents from .78 to .75.
it.each([
  [english.formatCurrency('1234567890123456.78', 'usd'), '$1,234,567,890,123,456.78'],
  [english.formatCurrency(5, 'eur', { maximumFractionDigits: 0 }), '€5'],
  [english.formatCurrency(5, 'no currency'), '5'],
  [german.formatCurrency(1234.5, 'EUR'), '1.234,50 €'],
  [english.formatCurrencyWithMinThreshold(0, 'usd'), '$0.00'],
  [english.formatCurrencyWithMinThreshold(0.004, 'usd'), '<$0.01'],
  [english.formatCurrencyWithMinThreshold(-0.004, 'usd'), '-<$0.01'],
  [english.formatCurrencyWithMinThreshold(0.4, 'jpy'), '<¥1'],
  [english.formatCurrencyWithMinThreshold(Number.NaN, 'usd'), ''],
  [english.formatTokenAmount('1234.567899', 'ETH'), '1,234.56789 ETH'],
  [english.formatTokenAmount('0.0000158', 'ETH'), '0.00001 ETH'],
  [english.formatTokenAmount('0.999999999999999999', 'ETH'), '0.99999 ETH'],
  [english.formatTokenAmount('1999999.9', 'ETH'), '1,999,999 ETH'],
  [english.formatTokenAmount('99999999999999999', 'ETH'), '99,999,999,999,999,999 ETH'],
  [english.formatTokenAmount('0.000000000000000001', 'ETH'), '<0.00001 ETH'],
  [german.formatTokenAmount(0, '').trimEnd(), '0'],
])('%s', (text, expected) => {
  // Intl can put a no-break space between amount and currency sign, as in German, so it is turned
  // into a plain one before comparing.
  expect(text.replaceAll('\u00a0', ' ')).toBe(expected);
});

it('shows small amounts as a lower bound', () => {
  const options: Intl.NumberFormatOptions = { style: 'currency', currency: 'USD' };
  // Here -3 also ends as "<$0.01", because the helper doesn't compare absolute values as
  // `formatCurrencyWithMinThreshold` does.
  const amounts = [0.004, 0, 12.5, -3, null, Number.NaN];
  expect(amounts.map((amount) => formatWithThreshold(amount, 0.01, 'en', options))).toEqual([
    '<$0.01',
    '$0.00',
    '$12.50',
    '<$0.01',
    '',
    '',
  ]);
  // The helper writes into the options object it is given, so its caller sees the change.
  expect(options.currencyDisplay).toBe('narrowSymbol');
});
