/*
 * Checks the schemas and the label cleaning at the edges of what they accept. One table gives each
 * schema values that must pass and values that must fail; the other pairs raw labels with their
 * cleaned form. The limits come from the same constants that the package exports.
 */
import * as v from 'valibot';
import { expect, it } from 'vitest';
import {
  AmountSchema,
  AssetIdSchema,
  CaipChainIdSchema,
  ChainNumberSchema,
  cleanLabel,
  DecimalAmountSchema,
  FigureSchema,
  HexChainIdSchema,
  LabelSchema,
  MAX_SAFE_CHAIN_ID,
  MAX_UINT256,
  PriceSchema,
  QuantitySchema,
  TimeMsSchema,
} from './index';

/**
 * The largest amount that fits and the next one, so that an error of one in the limit shows up.
 */
const [MOST, TOO_MUCH] = [String(MAX_UINT256), String(MAX_UINT256 + 1n)];

// Each row holds a name, a schema, the accepted values and the refused ones. The refused quantity
// of a 1 and 64 zeros is 2^256, one above the maximum, and 0x20000000000001 is 2^53 + 1.
it.each<[string, v.GenericSchema, unknown[], unknown[]]>([
  ['a time', TimeMsSchema, [0, Date.UTC(9999, 11, 31)], [9e15, -1, 1.5, '1', Number.NaN]],
  ['an amount', AmountSchema, ['0', MOST], [TOO_MUCH, '9'.repeat(1e6), '-1', '1.5', '0x1', '1e3', '', 1]],
  ['a quantity', QuantitySchema, ['0x0', `0x${'f'.repeat(64)}`], [`0x1${'0'.repeat(64)}`, '0x', '1']],
  ['whole units', DecimalAmountSchema, ['7', '0.5', `${MOST}.0`], [TOO_MUCH, `0.${'1'.repeat(256)}`, '1.', '-1']],
  ['a price', PriceSchema, [0, 1e-30, 1e12], [-1, 1e300, Number.NaN, '2']],
  ['a figure', FigureSchema, [-99.5, 1e40], [1e78, -1e78, Number.NaN, null]],
  ['a chain number', ChainNumberSchema, [1, MAX_SAFE_CHAIN_ID], [0, 1.5, MAX_SAFE_CHAIN_ID + 1, '1']],
  ['a hex chain id', HexChainIdSchema, ['0x1'], ['0x0', '0x20000000000001', '1']],
  ['a CAIP chain id', CaipChainIdSchema, ['eip155:1', 'tron:x'], ['eip155:0', 'eip155:x', `eip155:${'9'.repeat(32)}`]],
  ['an asset id', AssetIdSchema, ['eip155:1/slip44:60'], ['eip155:1e3/slip44:60', 'eip155:1']],
  ['a label', LabelSchema, ['USD₮0', '比特币'], ['\u3164', ' \u2800\u200b', 7]],
])('bounds %s', (_name, schema, good, bad) => {
  // Comparing the wrongly refused values with an empty list makes a failure name them.
  expect(good.filter((value) => !v.is(schema, value))).toEqual([]);
  expect(bad.filter((value) => v.is(schema, value))).toEqual([]);
});

// Long labels are cut by code point: of "a" and 200 coins, "a" and 99 coins stay, 100 in all. Of
// 50 stacked accents three stay, while the Burmese word keeps all its marks.
it.each([
  ['L\u3164US\u200bD\ufe0f\u{e0041}', 'LUSD'],
  ['\u202eDSUL', 'DSUL'],
  [`Coin${'\u2003'.repeat(200)}is yours`, 'Coin is yours'],
  [`a${'\u0301'.repeat(50)}`, 'a\u0301\u0301\u0301'],
  ['မြှောက်', 'မြှောက်'],
  ['Wrapped\nEther', 'Wrapped Ether'],
  [`a${'🪙'.repeat(200)}`, `a${'🪙'.repeat(99)}`],
])('cleans the label %#', (text, label) => {
  expect(cleanLabel(text)).toBe(label);
});
