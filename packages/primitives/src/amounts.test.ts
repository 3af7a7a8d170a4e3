/*
 * Covers the conversions between typed amounts, smallest units, plain digits and fiat texts. Most
 * cases are tables of an input and its exact result, chosen around exponents, signs, missing
 * digits and cut decimals. Some functions refuse bad input with an error, others fall back to zero
 * or undefined, and the cases fix which does which.
 */
import { describe, expect, it } from 'vitest';
import {
  addCurrencySymbol,
  conversionUtil,
  formatSubscriptNotation,
  fromTokenMinimalUnit,
  fromTokenMinimalUnitString,
  hexWEIToDecGWEI,
  localizeLargeNumber,
  parseAmount,
  safeNumberToBigInt,
  toDecimalString,
  toTokenMinimalUnit,
  weiToFiat,
} from './index';

describe('token amounts', () => {
  // The numbers 0.0000001 and 1e21 would turn into strings with an exponent, so they check that
  // numbers are written out in full first. For "-0.1" the sign is set aside, "0" and "1" join to
  // "01", and the result is negated to -1n.
  it.each([
    { typed: '1.5', decimals: 18, raw: 1_500_000_000_000_000_000n },
    { typed: '-0.1', decimals: 1, raw: -1n },
    { typed: 0.0000001, decimals: 18, raw: 100_000_000_000n },
    { typed: 1e21, decimals: 0, raw: 10n ** 21n },
    { typed: '5', decimals: 0, raw: 5n },
    { typed: '.5', decimals: 1, raw: 5n },
  ])('$typed with $decimals decimals is $raw', ({ typed, decimals, raw }) => {
    expect(toTokenMinimalUnit(typed, decimals)).toBe(raw);
  });

  // A lone point needs its own check, since with 2 decimals its empty parts would be padded to
  // "00" and read as zero. "--5" loses one sign and then fails on the other.
  it.each([
    ['.', 'invalid value'],
    ['1.2.3', ' too many decimal points'],
    ['0.123', 'too many decimal places'],
    ['0x10', 'invalid value'],
    ['--5', 'invalid value'],
    ['1,5', 'invalid value'],
    ['1e3', 'invalid value'],
  ])('%s is no amount', (typed, reason) => {
    // An error object is compared by its whole message, so the extra space before "too many
    // decimal points" is part of the expected text.
    expect(() => toTokenMinimalUnit(typed, 2)).toThrow(
      new Error(`[number] while converting number ${typed} to token minimal util, ${reason}`),
    );
  });

  // For -1n the digit is padded to 19 places, which leaves a "0" before the point. "1.5e21" is no
  // integer string and is read as a number, while "what?" becomes NaN and then 0.
  it.each([
    ['1500000000000000000', 18, '1.5'],
    ['123456789012345678901', 18, '123.456789012345678901'],
    [-1n, 18, '-0.000000000000000001'],
    [100, 2, '1'],
    [1.5e21, 18, '1500'],
    ['1.5e21', 18, '1500'],
    ['1e18', 18, '1'],
    ['0x64', 0, '100'],
    [0, 18, '0'],
    ['what?', 18, '0'],
  ])('%s smallest units with %s decimals are %s', (value, decimals, text) => {
    expect(fromTokenMinimalUnit(value, decimals)).toBe(text);
  });

  it('reads whole numbers of any kind', () => {
    const values = ['0x1f', 'ff', '-ff', '12.9', '', undefined, Number.NaN, 1.9, '1.5e+21'];
    // "ff" fails as a decimal and is read again with "0x" in front, and "-ff" gets the prefix
    // after its sign. "12.9" is cut at the point, not rounded.
    expect(values.map(safeNumberToBigInt)).toEqual([31n, 255n, -255n, 12n, 0n, 0n, 0n, 1n, 1_500n * 10n ** 18n]);
    // "e+5" has no digits before the exponent. The second exponent has nine digits, more than the
    // three accepted, so it gives 0n instead of a huge run of zeros.
    expect(['e+5', '1e+999999999', '1.5e+21'].map(safeNumberToBigInt)).toEqual([0n, 0n, 1_500n * 10n ** 18n]);
    expect(fromTokenMinimalUnitString('1000001', 6)).toBe('1.000001');
    expect(() => fromTokenMinimalUnitString('1.5', 6)).toThrow('not a whole number');
    expect(hexWEIToDecGWEI('0x77359401')).toBe('2.000000001');
  });
});

// Extra decimals are cut, so "1.239" gives 1.23. An empty text counts as zero, but "1." is refused
// because a point has to be followed by a digit.
it.each([
  ['001.2300', 2, '1.23'],
  ['1.239', 2, '1.23'],
  ['.5', 0, '0'],
  ['.5', 1, '0.5'],
  ['1.001', 2, '1'],
  ['', 2, '0'],
  ['1.', 2, undefined],
  ['-1', 2, undefined],
  ['1e3', 2, undefined],
  ['1,5', 2, undefined],
])('the typed amount "%s" with %s decimals is %s', (typed, decimals, amount) => {
  expect(parseAmount(typed, decimals)).toBe(amount);
});

// For "1.2345e2" the length is 1 + 2 = 3, so "12345" is cut to "123". A negative exponent leaves
// the text as it is.
it.each([
  ['1.5e3', '1500'],
  ['1.2345e2', '123'],
  ['1.5E+21', '1500000000000000000000'],
  ['1e-7', '1e-7'],
  ['12', '12'],
])('%s is %s in plain digits', (text, digits) => {
  expect(toDecimalString(text)).toBe(digits);
});

it('refuses numbers with more digits than an amount can have', () => {
  // One digit plus 77 zeros is exactly the limit of 78, and 1e78 is one digit over. The exponent
  // of 400 nines becomes Infinity as a number and is refused by the same comparison.
  expect(toDecimalString('1e77')).toHaveLength(78);
  for (const text of ['1e78', '1e999999999', `1e${'9'.repeat(400)}`]) expect(() => toDecimalString(text)).toThrow();
});

describe('fiat amounts', () => {
  // These calls run while the table is built, so one that throws stops the tests from being
  // collected instead of failing its own row. In "0.0₅1235" the small 5 counts the zeros after the
  // point. A rate of 0 gives undefined, not "$0.00".
  it.each([
    [addCurrencySymbol(1234.5678, 'usd'), '$1234.57'],
    [addCurrencySymbol('-5', 'USD'), '-$5.00'],
    [addCurrencySymbol(7.5, 'CHF'), '7.5 CHF'],
    [addCurrencySymbol(0.000123456, 'usd', true), '$0.000123'],
    [addCurrencySymbol(0.0012, 'eur', true), '€0.0012'],
    [addCurrencySymbol(1e-7, 'usd', true), '$0.0000001'],
    [addCurrencySymbol(12.3, 'eur', true), '€12.30'],
    [addCurrencySymbol(-0.00000123456, 'usd', true, true), '-$0.0₅1235'],
    [addCurrencySymbol(0.5, 'usd', false, true), '$0.50'],
    [formatSubscriptNotation(0), undefined],
    [weiToFiat(10n ** 18n, 1234.567, 'usd'), '$1234.57'],
    [weiToFiat(10n ** 16n, 0.05, 'btc'), '₿0.0005'],
    [weiToFiat(0n, 2000, 'usd'), '$0.00'],
    [weiToFiat(Number.POSITIVE_INFINITY, 2000, 'usd'), '$0.00'],
    [weiToFiat(1n, 0, 'usd'), undefined],
  ])('%s is %s', (text, expected) => {
    expect(text).toBe(expected);
  });

  it('shortens large numbers', () => {
    const texts = { t: (key: string) => key.replace(/^token\.(.).*_abbreviation$/, '$1') };
    expect(localizeLargeNumber(texts, 1234)).toBe('1234.00');
    expect(localizeLargeNumber(texts, 1234, { includeK: true })).toBe('1.23t');
    expect(localizeLargeNumber(texts, 2_500_000_000, { decimals: 1 })).toBe('2.5b');
  });
});

it('converts between bases, denominations and currencies', () => {
  const wei = { fromNumericBase: 'hex', fromDenomination: 'WEI' } as const;
  expect(conversionUtil('0xde0b6b3a7640000', wei)).toBe('1');
  const toUsd = { ...wei, fromCurrency: 'ETH', toCurrency: 'usd' };
  // The input has no "0x" here, and 1234.565 becomes 1234.56: the half is not rounded up.
  expect(conversionUtil('de0b6b3a7640000', { ...toUsd, conversionRate: 1234.565, numberOfDecimals: 2 })).toBe(
    '1234.56',
  );
  // The inverted rate divides: 2000 usd at 2000 is 1 ETH, or 10^18 wei, written in hex.
  expect(
    conversionUtil('2000', {
      fromCurrency: 'usd',
      toCurrency: 'ETH',
      conversionRate: 2000,
      invertConversionRate: true,
      toDenomination: 'WEI',
      toNumericBase: 'hex',
    }),
  ).toBe('0xde0b6b3a7640000');
  expect(() => conversionUtil('1', { fromCurrency: 'ETH', toCurrency: 'usd' })).toThrow(
    'Converting from ETH to usd requires a conversionRate, but one was not provided',
  );
});
