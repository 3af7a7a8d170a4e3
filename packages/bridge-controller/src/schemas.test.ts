/*
 * Pins down the edges of the bridge API's formats: which number strings, orders, stream endings
 * and quotes the schemas accept, and how chain ids convert. The cases show where the schemas are
 * strict and where they tolerate odd data.
 */
import { formatChainIdToCaip, formatChainIdToDec, isNonEvmChainId } from '@nembra/primitives';
import * as v from 'valibot';
import { expect, it } from 'vitest';
import {
  FloatStringSchema,
  IntentOrderSchema,
  PositiveNumberStringSchema,
  QuoteSchema,
  QuoteStreamCompleteSchema,
} from './schemas';

// 2 ** 256 is one more than the largest uint256. It has 78 digits and so passes the digit pattern;
// only `readAmount` can refuse it. The float pattern allows repeated signs and dots, as in "--2"
// and "1..5", but needs a digit at the end, which rules out "5.".
it.each([
  { schema: PositiveNumberStringSchema, good: ['0', '1000'], bad: ['', '1.5', '-1', '1e5', 7, `${2n ** 256n}`] },
  {
    schema: FloatStringSchema,
    good: ['1.5', '.5', '-2', '--2', '1..5', '0.000005'],
    bad: ['5.', '1e5', '1.2.3', '5e-6', ''],
  },
])('accepts numbers only in their exact format', ({ schema, good, bad }) => {
  // Comparing the filtered list with an empty one makes a failure show the offending strings.
  expect(good.filter((text) => !v.is(schema, text))).toEqual([]);
  expect(bad.filter((text) => v.is(schema, text))).toEqual([]);
});

it('accepts only known kinds of orders, and known reasons for the end of a stream', () => {
  const order = {
    sellToken: '0x01',
    buyToken: '0x02',
    validTo: 1_700_000_000,
    appData: '',
    appDataHash: '0x03',
    feeAmount: '0',
    kind: 'sell',
    partiallyFillable: false,
  };
  expect(v.is(IntentOrderSchema, order)).toBe(true);
  expect(v.is(IntentOrderSchema, { ...order, validTo: '1700000000' })).toBe(true);
  expect(v.is(IntentOrderSchema, { ...order, kind: 'swap' })).toBe(false);
  const end = { quoteCount: 0, hasQuotes: false, reason: 'RWA_GEO_RESTRICTED' };
  expect(v.is(QuoteStreamCompleteSchema, end)).toBe(true);
  expect(v.is(QuoteStreamCompleteSchema, { ...end, reason: 'BORED' })).toBe(false);
});

it('accepts a quote with an unusual name, a long icon or no price', () => {
  const token = '0x00000000000000000000000000000000000000b1';
  const asset = { address: token, assetId: `eip155:1/erc20:${token}`, chainId: 1, name: 'A  coin ', decimals: 6 };
  // The icon is one character over the limit of 2000 and the price impact is null. Neither may
  // cost the user the whole quote.
  const quote = {
    ...{ requestId: '1', bridgeId: 'one', bridges: ['one'], srcChainId: 1, destChainId: 1, feeData: {}, steps: [] },
    ...{ srcTokenAmount: '1', destTokenAmount: '1', minDestTokenAmount: '1', gasIncluded: true },
    srcAsset: { ...asset, symbol: 'COIN ' },
    destAsset: { ...asset, symbol: 'COIN', iconUrl: 'x'.repeat(2_001) },
    priceData: { priceImpact: null },
  };
  // Uses `parse` because only its output holds the cleaned labels: the outer space is trimmed and
  // the double space becomes one.
  expect(v.parse(QuoteSchema, quote)).toMatchObject({ srcAsset: { symbol: 'COIN', name: 'A coin' } });
  expect(v.is(QuoteSchema, { ...quote, gasIncluded: 'yes' })).toBe(false);
});

it.each([
  ['0x1', 1, 'eip155:1'],
  ['eip155:8453', 8453, 'eip155:8453'],
  ['728126428', 728126428, 'tron:728126428'],
])("accepts the chain %s in the bridge API's format", (chainId, number, caip) => {
  // The CAIP id is built from the number alone, so 728126428 by itself must lead to the `tron`
  // namespace.
  expect(formatChainIdToDec(chainId)).toBe(number);
  expect(formatChainIdToCaip(number)).toBe(caip);
  expect(isNonEvmChainId(number)).toBe(!caip.startsWith('eip155'));
});
