/*
 * Tests the public configuration parser and the pricing functions through the package's entry
 * point. The helpers build a valid answer, and each test overrides only the parts that it is
 * about. Tables cover refused input and exact amounts, so a changed message or rounding rule shows
 * up as one failing row.
 */
import { describe, expect, it } from 'vitest';
import {
  calculateVornPaymentAssetAmountRaw,
  getVornPaymentRoute,
  getVornWalletTokenFiatValue,
  getVornWalletTokenPriceUsd,
  parsePublicConfig,
  requireVornUsdtSettlementConfig,
} from '..';

/**
 * Repeats one digit into a well-formed address, so "1" and "2" stand for different tokens. The
 * digit "0" gives the zero address, which the parser refuses.
 */
const address = (digit: string) => `0x${digit.repeat(40)}`;
/**
 * The default price of 2500000 raw units is 2.5 USDT at six decimals. Assets share the token
 * address of digit "3" unless a test changes it.
 */
const asset = (assetId: string, changes: object = {}) => ({
  assetId,
  symbol: assetId,
  tokenAddress: address('3'),
  decimals: 18,
  priceUsdtRaw: '2500000',
  collectionAddress: address('9'),
  ...changes,
});
const route = (paymentMode: string, ids: string[], paymentSplitBps = 7000) => ({
  paymentMode,
  paymentAssets: ids.map((id) => asset(id)),
  paymentSplitBps,
  paymentQuoteVersion: '1',
});
const tiers = (...teamTiers: object[]) => ({ teamRules: { teamTiers } });
/**
 * Overrides replace whole top-level fields, since the spread is shallow. The base has no
 * `usdtCodeHash`, and its "0xA" shows that the case of the hex digits does not matter.
 */
const parse = (changes: object = {}) =>
  parsePublicConfig({
    chainId: 10,
    chainHex: '0xA',
    network: 'optimism',
    networkProfile: 'optimism-main',
    environment: 'test',
    vornToken: address('1'),
    vornDecimals: 18,
    vornCodeHash: `0x${'a'.repeat(64)}`,
    usdtToken: address('2'),
    usdtDecimals: 6,
    ...route('WLD_ZELK', ['WLD', 'ZELK']),
    settings: { ordersEnabled: true, claimsEnabled: true, redemptionsEnabled: false, invitationRequired: false },
    ...changes,
  });

describe('the public configuration', () => {
  // Each row pairs one invalid change with the message it must cause. The pair "wld" and "WLD"
  // clashes because ids are compared in upper case, and 10,001 basis points is one more than the
  // whole.
  it.each<[object, string]>([
    [{ chainHex: '0x1' }, 'Invalid VORN public configuration chainHex'],
    [{ vornToken: address('0') }, 'Invalid VORN public configuration vornToken'],
    [{ paymentAssets: [asset('wld'), asset('WLD')] }, 'Duplicate VORN payment asset'],
    [{ paymentAssets: [asset('WLD', { enabled: 'yes' })] }, 'Invalid VORN payment asset enabled flag'],
    [{ paymentAssets: [asset('WLD', { codeHash: '0x12' })] }, 'Invalid VORN payment asset WLD codeHash'],
    [{ paymentRoutes: [route('USDT', [])] }, 'Invalid VORN payment route mode'],
    [
      { paymentRoutes: ['wld_vorn', 'WLD_VORN'].map((mode) => route(mode, ['wld', 'vorn'])) },
      'Duplicate VORN payment route',
    ],
    [{ paymentRoutes: [route('WLD_VORN', ['WLD', 'ZELK'])] }, 'Invalid VORN payment route assets'],
    [{ paymentRoutes: [route('WLD_VORN', ['WLD', 'VORN', 'ZELK'])] }, 'Invalid VORN payment route assets'],
    [{ paymentRoutes: [route('WLD_VORN', ['WLD', 'VORN'], 10_001)] }, 'Invalid VORN payment route split'],
    [{ marketPrices: { vorn: '1', ' VORN ': '2' } }, 'Duplicate VORN public configuration market price VORN'],
    [{ marketPrices: { vorn: '0.0' } }, 'Invalid VORN public configuration market price vorn'],
    [tiers({ level: 'V1' }, { level: 'v1' }), 'Duplicate VORN public configuration teamRules.teamTiers level V1'],
    [tiers({ level: 'gold' }), 'Invalid VORN public configuration teamRules.teamTiers level GOLD'],
    [tiers({ level: 'V1', threshold: 0 }), 'teamRules.teamTiers V1 threshold'],
    [tiers({ level: 'V1', threshold: 1.5 }), 'teamRules.teamTiers V1 threshold'],
    [{ accountingMode: 'PRIVATE_POINTS', pointsEpoch: '1', pointDecimals: 6 }, 'private points configuration'],
  ])('is refused completely, case %#', (changes, message) => {
    // A string given to `toThrow` matches part of the message, so some rows name only its end.
    expect(() => parse(changes)).toThrow(message);
  });

  it('is normalised, without absent fields', () => {
    // "free" is not a price, yet parsing succeeds, because `OTHER` is skipped before its value is
    // read. The number 0.5 becomes text, and null counts as absent.
    const config = parse({
      paymentModes: ['wld_vorn', 'WLD_VORN', 'WLD_ZELK'],
      marketPrices: { OTHER: 'free', ' vorn': 0.5 },
      stakingAddress: null,
      ...tiers({ level: 'v2', threshold: ' 0007 ', rateNumerator: '' }),
    });
    expect(config.paymentModes).toEqual(['WLD_VORN', 'WLD_ZELK']);
    expect(config.marketPrices).toEqual({ VORN: '0.5' });
    // The strict comparison also fails on a key that is set to undefined, so it proves that the
    // empty `rateNumerator` was left out.
    expect(config.teamRules.teamTiers).toStrictEqual([{ level: 'V2', threshold: '7' }]);
    expect(config).not.toHaveProperty('stakingAddress');
    expect(() => requireVornUsdtSettlementConfig(config)).toThrow('not configured');
  });

  it('has a route for its default mode and for each that it lists', () => {
    // Nothing is listed here, so the route is assembled from the top-level payment fields. The
    // next line asks for a mode that is neither the default nor listed.
    expect(getVornPaymentRoute(parse())).toEqual(route('WLD_ZELK', ['WLD', 'ZELK']));
    expect(getVornPaymentRoute(parse(), 'WLD_VORN')).toBeUndefined();
    const listed = route('WLD_VORN', ['WLD', 'VORN'], 5000);
    expect(getVornPaymentRoute(parse({ paymentRoutes: [listed] }), 'WLD_VORN')).toEqual(listed);
  });
});

describe('the amount to pay', () => {
  const amount = (assetId: string, priceUsdtRaw: string, value: bigint) =>
    calculateVornPaymentAssetAmountRaw(value, { assetId, decimals: 18, priceUsdtRaw }, 6);

  // The second row divides 10^24 by 3,000,000 and expects the last digit to be rounded up from 3
  // to 4. The rows for "2.0" and "2" differ by a factor of a million, because the decimal point
  // changes the unit of the price.
  it.each([
    ['WLD', '2500000', 1_000_000n, 400_000_000_000_000_000n],
    ['WLD', '3000000', 1_000_000n, 333_333_333_333_333_334n],
    ['WLD', '3000000', 0n, 0n],
    ['VORN', '0.5', 1_000_000n, 2n * 10n ** 18n],
    [' vorn ', '2.0', 1_000_000n, 5n * 10n ** 17n],
    ['VORN', '2', 1_000_000n, 5n * 10n ** 23n],
  ])('in %s at %s for %s raw USDT is %s', (assetId, price, value, raw) => {
    expect(amount(assetId, price, value)).toBe(raw);
  });

  // Only VORN may have a price with a fraction, so "2.5" is refused for WLD. The negative value
  // fails before its price is looked at.
  it.each([
    ['2.5', 1n, 'asset WLD raw price'],
    ['0.00', 1n, 'asset WLD price'],
    ['abc', 1n, 'asset WLD price'],
    ['1', -1n, 'amount context'],
  ])('at %s for %s is refused', (price, value, message) => {
    expect(() => amount('WLD', price, value)).toThrow(`Invalid VORN payment ${message}`);
  });
});

it('prices the programme’s tokens only on its own chain', () => {
  // Both VORN prices are set, and differ, to show which one wins. The USDT price of 0.9 must have
  // no effect.
  const config = parse({
    vornPriceUsdt: '0.4',
    marketPrices: { VORN: '0.5', USDT: '0.9' },
    paymentAssets: [asset('WLD'), asset('ZELK', { tokenAddress: address('4'), enabled: false })],
  });
  const prices = ['1', '2', '3', '4', '5'].map((digit) => getVornWalletTokenPriceUsd(config, '0xA', address(digit)));
  // In order: the market price of VORN, the fixed price of USDT, WLD at 2500000 / 10^6, the
  // disabled ZELK, and an unknown token.
  expect(prices).toEqual([0.5, 1, 2.5, undefined, undefined]);
  expect(getVornWalletTokenPriceUsd(config, '0x1', address('1'))).toBeUndefined();
  // Plain floating-point multiplication of 3 by 0.1 gives 0.30000000000000004, so the exact 0.3
  // proves decimal arithmetic. Exponents and signs are not accepted in a balance.
  expect(['3', '1e3', '-1'].map((balance) => getVornWalletTokenFiatValue(balance, 0.1))).toEqual([
    0.3,
    undefined,
    undefined,
  ]);
});
