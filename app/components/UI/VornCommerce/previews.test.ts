import type { VornRedemptionOrder } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import { formatVornInputAmount, formatVornRawAmount, parseVornAmount } from '~/util/vorn';
import { calculateFontSizeForWidth } from './autoSizingFont';
import {
  formatPaymentAssetRate,
  getDirectExchangePreview,
  getDualPaymentPreviewLegs,
  getPaymentWorth,
  getRedemptionPreview,
  listPaymentRoutes,
} from './previews';
import { getRedemptionStage } from './redemptionStage';
import { getStatusTone } from './statusTone';

const vorn = (amount: number) => String(BigInt(amount * 10) * 10n ** 17n);
const quote = { paymentAmountRaw: '50000000', grossVornRaw: vorn(100), feeVornRaw: vorn(1), netVornRaw: vorn(99) };

it.each([
  [1234567890000000000n, 18, undefined, '1.234567'],
  ['1999999', 6, 2, '1.99'],
  [5n, 18, undefined, '0'],
  [5n, 18, 18, '0.000000000000000005'],
  [' 123 ', 0, undefined, '123'],
  ['', 6, undefined, '0'],
])('%s with %s decimals and at most %s digits is %s', (raw, decimals, digits, text) => {
  expect(formatVornRawAmount(raw, decimals, digits)).toBe(text);
  expect(parseVornAmount(formatVornInputAmount(raw, decimals), decimals)).toBe(BigInt(raw));
});

it.each([
  [() => formatVornRawAmount(1n, 256)],
  [() => formatVornRawAmount(-1n, 2)],
  [() => formatVornRawAmount('abc', 2)],
])('throws for an invalid amount', (format) => {
  expect(format).toThrow('Invalid VORN');
});

it.each([
  ['100', undefined, false, { gross: '200', fee: '--', net: '--', rate: '1 VORN = 0.5 U' }],
  ['100', undefined, true, { net: '200' }],
  ['25', quote, false, { gross: '50', fee: '0.5', net: '49.5', rate: '1 VORN = 0.5 U' }],
  ['0', undefined, false, { gross: '--', rate: '--' }],
  ['1.1234567', quote, false, { gross: '--', rate: '--' }],
])('previews what %s USDT buy', (amount, given, showNet, preview) => {
  expect(getDirectExchangePreview(amount, 6, 18, '0.5', given, showNet)).toMatchObject(preview);
});

it.each([
  [{ vornPriceUsdt: '0.5' }, { vornAmount: vorn(100), netUsdt: '49000000' }, '4.9'],
  [{ vornPriceUsdt: '0.5' }, undefined, '5'],
  [{}, undefined, '--'],
])('redeems 10 VORN for %s %s %s', (price, redemptionQuote, text) => {
  expect(getRedemptionPreview('10', { vornDecimals: 18, usdtDecimals: 6, ...price }, redemptionQuote)).toBe(text);
});

it.each([
  { accepted: undefined, offered: ['WLD_ZELK', 'WLD_VORN'] },
  { accepted: ['WLD_VORN'], offered: ['WLD_VORN'] },
  { accepted: [], standard: null, offered: [] },
])('offers the payment methods $offered when the programme accepts $accepted', ({ accepted, offered, standard }) => {
  const routeOf = (paymentMode: string) => ({
    paymentMode,
    paymentAssets: [],
    paymentSplitBps: 1,
    paymentQuoteVersion: '1',
  });
  const config = {
    ...routeOf('WLD_ZELK'),
    ...(standard === null && { paymentMode: undefined }),
    paymentRoutes: [routeOf('WLD_VORN')],
    paymentModes: accepted,
  };
  expect(listPaymentRoutes(config as never).map(({ paymentMode }) => paymentMode)).toEqual(offered);
});

it.each([
  [6000, ['60000000', '40000000']],
  [3333, ['33330000', '66670000']],
])('splits an order at %s basis points without a remainder', (splitBps, values) => {
  const address = `0x${'1'.repeat(40)}` as const;
  const asset = (assetId: string) => ({
    assetId,
    symbol: assetId,
    tokenAddress: address,
    collectionAddress: address,
    decimals: 18,
    priceUsdtRaw: '2500000',
  });
  const legs = getDualPaymentPreviewLegs('100', 6, [asset('WLD'), asset('ZELK')], splitBps);
  expect(legs.map(({ valueUsdtRaw }) => valueUsdtRaw)).toEqual(values);
  expect(getDualPaymentPreviewLegs('100', 6, [asset('WLD')], splitBps)).toEqual([]);
});

it.each([
  [1n, 3n, 0, 0, '0.333333'],
  [2n, 3n, 0, 0, '0.666667'],
  [1n, 2_000_000n, 0, 0, '0.000001'],
  [1n, 10_000_000n, 0, 0, '<0.000001'],
  [vorn(3), '2000000', 18, 6, '1.5'],
  [0n, 1n, 0, 0, undefined],
  [1n, 1n, 256, 0, undefined],
])('rounds the rate of %s to %s to six decimals', (a, b, decimalsA, decimalsB, text) => {
  expect(formatPaymentAssetRate(a, b, decimalsA, decimalsB)).toBe(text);
});

it.each([
  ['1234.56', 300, 32],
  ['123456789012.345678', 300, 25],
  ['12345678901234567890', 150, 20],
  ['', 300, 32],
  ['1', 0, 32],
])('gives %s in a width of %s the font size %s', (text, width, size) => {
  expect(calculateFontSizeForWidth(text, width)).toBe(size);
});

it.each([
  ['U_CONFIRMED', 'success'],
  ['VORN_CONFIRMED', 'warning'],
  ['CONFIRMING', 'warning'],
  ['WAITING_VORN', 'warning'],
  ['REFUNDED', 'error'],
  ['', 'info'],
])('the status %s has the tone %s', (status, tone) => {
  expect(getStatusTone(status)).toBe(tone);
});

const WAITING = { status: 'WAITING_VORN' };
const KNOWN = { depositTxHash: `0x${'1'.repeat(64)}` };

it.each([
  [WAITING, {}, 'unpaid'],
  [WAITING, { hasPendingRedemptionTransaction: true }, 'paying'],
  [WAITING, { hasPendingRedemptionTransaction: true, redemptionPaymentTxHash: KNOWN.depositTxHash }, 'sent'],
  [WAITING, { hasPendingRedemptionTransaction: true, isRedemptionPaymentRefused: true }, 'refused'],
  [{ ...WAITING, ...KNOWN, depositReviewReason: 'SENDER' }, {}, 'checked'],
  [{ status: 'EXPIRED' }, {}, 'expired'],
  [{ status: 'EXPIRED' }, { hasPendingRedemptionTransaction: true }, 'late'],
  [{ status: 'EXPIRED', ...KNOWN }, {}, 'review'],
  [{ status: 'U_CONFIRMED', ...KNOWN }, {}, 'paid_out'],
])('a redemption with %o and %o has the stage %s', (redemption, deposit, stage) => {
  const workflow = { hasPendingRedemptionTransaction: false, ...deposit };
  expect(getRedemptionStage(redemption as VornRedemptionOrder, workflow)).toBe(stage);
});

it.each([
  { usdPrice: undefined, dollars: '50', isUndercounted: false },
  { usdPrice: 2.6, dollars: '52', isUndercounted: false },
  { usdPrice: 3.5, dollars: '70', isUndercounted: true },
])('20 WLD that an order values at 50 dollars are worth $dollars at $usdPrice', ({ usdPrice, ...worth }) => {
  const leg = { amountRaw: vorn(20), decimals: 18, valueUsdtRaw: '50000000' };
  expect(getPaymentWorth(leg, 6, usdPrice)).toEqual(worth);
});
