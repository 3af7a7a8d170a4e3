import { beforeAll, expect, inject, it } from 'vitest';
import { readAndroidBundle } from './AndroidBundle';
import { SimulatedAndroid } from './SimulatedAndroid';

let onPhone: typeof import('@nembra/primitives');

beforeAll(() => {
  onPhone = new SimulatedAndroid(readAndroidBundle(inject('androidFolder'))).load('packages/primitives/src/index.ts');
});

const inMoney = (currency: string) => ({ style: 'currency', currency, currencyDisplay: 'narrowSymbol' }) as const;

it.each<[string, number | string | bigint, Intl.NumberFormatOptions]>([
  ['en', 123_456_789_012_345_678_901n, {}],
  ['de', '-123456789012345678.905', inMoney('EUR')],
  ['hi', '98765432109876543210.12345', { maximumFractionDigits: 4 }],
  ['ar-EG', '12345678901234567890', {}],
  ['en', '999999999999999999.999', inMoney('USD')],
  ['en', '0.123456789012345678', { maximumFractionDigits: 18 }],
  ['en', '1.004999999999999999999', inMoney('USD')],
  ['fr', 1234.5, inMoney('USD')],
  ['pt', 1234.5, inMoney('USD')],
  ['zh', -5, inMoney('USD')],
  ['en-AU', 5, inMoney('USD')],
  ['en', 5, inMoney('RUB')],
  ['en', 5, inMoney('CHF')],
])('the phone writes in %s the number %s as a full Intl does', (locale, value, options) => {
  const expected = new Intl.NumberFormat(locale, options).format(value as number);
  expect(onPhone.getIntlNumberFormatter(locale, options).format(value)).toBe(expected);
});
