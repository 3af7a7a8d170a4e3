/*
 * Checks the yield formatters against one small summary and one ledger entry, which the cases copy
 * with a few fields changed. Amounts are raw integer strings, with 18 decimals for VORN and 6 for
 * USDT, so the expected texts also prove the scaling. Several cases pin down when a dash must
 * appear instead of a number.
 */
import type { VornEarningsLedgerItem, VornEarningsSummary } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import {
  formatLedgerAmount,
  formatLedgerEarning,
  formatVornPromotionRate,
  getBalancesBySymbol,
  getEarningCategoryValue,
  getTotalEarningsValue,
  sourceLabel,
} from './yieldValues';

/**
 * Builds the raw amount as text, because 4 followed by 18 zeros is beyond the integers a number
 * holds exactly.
 */
const vorn = (whole: number) => `${whole}${'0'.repeat(18)}`;
const total = { assetId: 'VORN', symbol: 'VORN', decimals: 18, amountRaw: vorn(4) };
/**
 * The lowercase asset id makes the cases below depend on a comparison that ignores case.
 */
const known = { category: 'SHARING', status: 'AVAILABLE', amountRaw: vorn(3), decimals: 18, assetId: 'vorn' };
const summary: VornEarningsSummary = {
  wallet: '0x',
  totalsByAsset: [total],
  categories: [known],
  valuation: null,
  snapshot: { chainId: 10, blockNumber: 1, asOf: '' },
};

// The two PENDING rows differ only in poolAssetsVornRaw: an unconfirmed ledger hides the amount
// only when the summary has pool assets.
it.each<[string, object, Partial<VornEarningsSummary>?]>([
  ['3 VORN', {}],
  ['--', { ledgerStatus: 'PENDING' }, { poolAssetsVornRaw: '1' }],
  ['3 VORN', { ledgerStatus: 'PENDING' }],
  ['Not yet', { status: 'NOT_IMPLEMENTED' }],
  ['--', { assetId: 'USDT' }],
  ['--', { amountRaw: null }],
])('shows "%s" for a category with %o', (text, change, rest) => {
  const value = getEarningCategoryValue({ ...summary, ...rest, categories: [{ ...known, ...change }] }, 'SHARING');
  expect(value).toBe(text);
});

it('never merges several totals into one', () => {
  expect(getTotalEarningsValue(summary)).toBe('4 VORN');
  expect(getTotalEarningsValue({ ...summary, totalsByAsset: [total, total] })).toBe('--');
  expect(getTotalEarningsValue({ ...summary, poolAssetsVornRaw: vorn(9) })).toBe('9 VORN');
  expect(getTotalEarningsValue(undefined)).toBe('--');
});

it('adds up balances, and shows an unknown one as a dash instead of zero', () => {
  const tokens = [
    { symbol: 'vorn', balance: '1234.5' },
    { symbol: 'VORN', balance: '0.0000005' },
    { symbol: 'WLD', balance: undefined },
  ];
  // 1234.5 + 0.0000005 is 1234.5000005, which rounds half up at six decimals to 1,234.500001.
  expect(getBalancesBySymbol(tokens)).toMatchObject({ VORN: '1,234.500001', WLD: undefined });
});

it.each([
  ['1', '100', '1%'],
  ['15', '1000', '1.5%'],
  ['2', '3', '66.6667%'],
  ['123456', '10', '1,234,560%'],
  ['0', '100', '0%'],
  ['1', '0', '--'],
  ['', '100', '--'],
])('%s of %s is %s', (numerator, denominator, text) => {
  expect(formatVornPromotionRate(numerator, denominator)).toBe(text);
});

const item: VornEarningsLedgerItem = {
  id: '1',
  sourceType: 'BASE_REWARD',
  status: 'FINALIZED',
  assetId: 'VORN',
  decimals: 18,
  amountRaw: vorn(5),
  occurredAt: '',
};
/**
 * 250 USDT at 1/100 earns 2500000 raw, or 2.5. Times 10^18 and divided by 500000, that is exactly
 * the 5 VORN of the entry.
 */
const settled = {
  snapshotSource: 'DAILY_SETTLED',
  basisAsset: 'USDT',
  basisAmountRaw: '250000000',
  basisDecimals: 6,
  rateNumerator: '1',
  rateDenominator: '100',
  historicalRateNumerator: vorn(1),
  historicalRateDenominator: '500000',
};

it("shows an entry's dollar value only when it matches the payment", () => {
  expect(formatLedgerEarning({ ...item, calculation: settled })).toBe('2.5 U');
  // One raw unit more than the calculation gives, so the dollar value is dropped and the amount
  // shown.
  expect(formatLedgerEarning({ ...item, amountRaw: `${vorn(5).slice(0, -1)}1`, calculation: settled })).toBe('+5 VORN');
  expect(
    formatLedgerEarning({
      ...item,
      sourceType: ' earnings_credited ',
      calculation: { basisAmountRaw: '2500000', basisDecimals: 6 },
    }),
  ).toBe('2.5 U');
  expect(formatLedgerAmount({ ...item, status: 'REVERSED', amountRaw: '5' })).toBe('0.000000000000000005 VORN');
  expect([' team_reward ', ' BONUS', ''].map((sourceType) => sourceLabel({ sourceType }))).toEqual([
    'Community reward',
    'BONUS',
    'Other',
  ]);
});
