/*
 * Checks the asset helpers through the folder's index, mostly with tables of inputs and expected
 * results. The cases concentrate on the edges: ids in several notations, missing values, amounts
 * below the display threshold and the order of preference among tokens to pay with.
 */
import type { AggregatedAsset } from '@nembra/asset-views';
import { ZERO_ADDRESS } from '@nembra/primitives';
import { expect, it } from 'vitest';
import {
  computeBuySourceToken,
  formatSignedPercent,
  getAssetNavigationParams,
  getCaipAssetIdForToken,
  getFormattedAmountChange,
  getFormattedPercentageChange,
  getFormattedValuePrice,
  getMaybeHexChainId,
  isWalletAssetTestNetwork,
  resolveBuyAssetId,
  sortAssets,
} from './index';

/**
 * Kept without "0x" and in mixed case, so that the cases can cover a missing prefix and the change
 * to lower case.
 */
const DIGITS = 'A0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
const TOKEN_ID = `eip155:1/erc20:0x${DIGITS.toLowerCase()}` as const;
const SOL_ID = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/slip44:501';

// 0x89 is 137 and 0x539 is 1337, which the ids contain in decimal. The last row is null although
// its address is a valid id, because the missing chain is checked first.
it.each([
  [{ chainId: '0x1', address: `0x${DIGITS}` }, TOKEN_ID],
  [{ chainId: '0x1', address: ` ${DIGITS} ` }, TOKEN_ID],
  [{ chainId: 'solana:x', address: SOL_ID, isNative: true }, SOL_ID],
  [{ chainId: '0x89', isNative: true }, 'eip155:137/slip44:966'],
  [{ chainId: '0x539', isETH: true }, 'eip155:1337/slip44:60'],
  [{ chainId: 'solana:x', isNative: true }, null],
  [{ chainId: '0x1', address: '0x12' }, null],
  [{ chainId: '0x1' }, null],
  [{ address: SOL_ID }, null],
])('the id of %j is %s', async (token, id) => {
  expect(await getCaipAssetIdForToken(token)).toBe(id);
});

it('uses the id that a token already has to buy it, if that id is valid', async () => {
  const token = { chainId: '0x1', address: `0x${DIGITS}` };
  expect(await resolveBuyAssetId({ ...token, caipAssetId: SOL_ID })).toBe(SOL_ID);
  expect(await resolveBuyAssetId({ ...token, caipAssetId: 'eip155:1' as never })).toBe(TOKEN_ID);
  // Without a chain the id lookup gives null, so the address itself is used, being a valid asset
  // id.
  expect(await resolveBuyAssetId({ address: SOL_ID })).toBe(SOL_ID);
});

// Unlike the ids above, an address taken from an asset id keeps its letter case. The last two rows
// are not asset ids and give no parameters.
it.each([
  ['eip155:1/slip44:60', { chainId: '0x1', address: ZERO_ADDRESS, isNative: true, isETH: true }],
  [`eip155:137/erc20:0x${DIGITS}`, { chainId: '0x89', address: `0x${DIGITS}`, isNative: false, isETH: false }],
  [SOL_ID, { chainId: SOL_ID.split('/')[0], address: SOL_ID, pricePercentChange1d: -1.5 }],
  ['eip155:1', undefined],
  ['nonsense/erc20:0x1', undefined],
])('the page of %s opens with %j', (assetId, params) => {
  const asset = { assetId, symbol: 'A', name: 'A', decimals: 1, priceChangePct: { h24: '-1.5' } };
  expect(getAssetNavigationParams(asset, 'trending')).toEqual(params && expect.objectContaining(params));
});

it('pays with a token on the same chain if it can, else with the most valuable coin, and never with the token itself', () => {
  const held = (assetId: string, chainId: string, balance: number, isNative = false) =>
    ({ assetId, chainId, isNative, fiat: { balance } }) as AggregatedAsset;
  const assets = {
    '0x1': [held('0xAA', '0x1', 900), held('0xb', '0x1', 1)],
    '0x89': [held('0xc', '0x89', 500), held('0xd', '0x89', 5, true), held('0xe', '0x89', 0, true)],
  };
  // The bought token is worth 900 but is excluded despite its different letter case. The token
  // worth 1 then wins over the one worth 500, which is on another chain.
  expect(computeBuySourceToken(assets, '0x1', '0xaa')?.address).toBe('0xb');
  // Nothing is held on chain 0xa, so the native coin worth 5 wins over ordinary tokens worth more.
  // The coin with a zero balance is never considered.
  expect(computeBuySourceToken(assets, '0xa', '0xaa')?.address).toBe('0xd');
  expect(computeBuySourceToken({ '0x1': [held('0xAA', '0x1', 900)] }, '0x1', '0xaa')).toBeNull();
});

it('sorts items without a value last in either order', () => {
  // As texts "10" would come before "9"; the numeric comparison puts 9 first.
  const items = [{ fiat: {} }, { fiat: { text: '9' } }, { fiat: { text: '10' } }];
  const sorted = (order: 'asc' | 'dsc') =>
    sortAssets(items, { key: 'fiat.text', order, sortCallback: 'stringNumeric' }).map(({ fiat }) => fiat.text);
  expect([sorted('asc'), sorted('dsc')]).toEqual([
    ['9', '10', undefined],
    ['10', '9', undefined],
  ]);
});

it('reads chain ids in every form', () => {
  // The first id is Optimism Sepolia in decimal CAIP-2 form, which must be converted to hex before
  // it can match.
  expect(['eip155:11155420', '0xaa36a7', 'eip155:1'].map(isWalletAssetTestNetwork)).toEqual([true, true, false]);
  expect(['137', '0x89', 'eip155:137', 'solana:x'].map(getMaybeHexChainId)).toEqual([
    '0x89',
    '0x89',
    '0x89',
    undefined,
  ]);
});

it('writes changes with their sign', () => {
  expect([1.5, -0.004, 0].map((percent) => getFormattedPercentageChange(percent, 'en'))).toEqual([
    '(+1.50%)',
    '(-<0.01%)',
    '(+0.00%)',
  ]);
  // The same -0.004 that reads "-<0.01%" above is flat here, while exactly 0.01 is not.
  expect([1.5, -0.004, 0.01].map((percent) => formatSignedPercent(percent, 'en'))).toEqual([
    '+1.50%',
    '0.00%',
    '+0.01%',
  ]);
  expect([0.004, -1234.5].map((value) => getFormattedValuePrice(value, 'usd'))).toEqual(['+<$0.01', '-$1,234.50']);
  expect([0, -2].map((amount) => getFormattedAmountChange(amount, 'eur'))).toEqual(['+€0.00 ', '-€2.00 ']);
});
