import { UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import { FeatureId } from '@nembra/bridge-controller';
import { BtcScope, SolScope } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { afterEach, expect, it } from 'vitest';
import { getNativeSourceToken, getSwapDestToken, takeShareOfBalance } from '~/util/swaps';
import {
  getBuyAmountMaxValid,
  getDefaultQuickAmounts,
  readQuickAmount,
  validateQuickBuyEditAmounts,
} from './amounts/quickAmounts';
import { formatExchangeRate } from './amounts/rates';
import { getQuickBuyFeatureId } from './quotes/getQuickBuyFeatureId';
import { getReceiveTokenCandidates, selectDefaultReceiveToken, selectDefaultSourceToken } from './tokens/defaults';
import { isSameAsset } from './tokens/identity';
import { toTargetToken } from './tokens/toTargetToken';
import { toTokenVerdict } from './tokens/toTokenVerdict';
import { buildQuickBuySharedAnalyticsProperties, narrowQuickBuyOriginalEntryPoint } from './trade/analytics';
import * as registry from './trade/tradeRegistry';

const ether = getNativeSourceToken('0x1');
const dollar = getSwapDestToken('0x1')!;
const arbitrumDollar = getSwapDestToken('0xa4b1')!;
const record = { mode: 'buy', symbol: 'ETH', startTime: 0, properties: {} } as const;
const transaction = (changes: Partial<TransactionMeta>) => ({ id: 'other', ...changes }) as TransactionMeta;

afterEach(() => {
  registry.clearSettledQuickBuyTrades();
  for (const id of registry.getTrackedQuickBuyTradeIds()) registry.untrackQuickBuyTrade(id);
});

it('tells a token whose verdict cannot be read as unchecked', () => {
  const security = { securityData: { resultType: UNREADABLE_VERDICT, features: [] }, isLoading: false, error: null };
  expect(toTokenVerdict(security as never, false)).toEqual({ type: undefined, isPending: false, hasFailed: true });
});

it('recognizes its own trades among all others, and the last fifty even after they have ended', () => {
  expect(registry.isQuickBuyTransaction(transaction({ type: 'swap' }))).toBe(false);
  registry.beginQuickBuySubmission();
  expect(registry.isQuickBuyTransaction(transaction({ type: 'swap' }))).toBe(true);
  expect(registry.isQuickBuyTransaction(transaction({ nestedTransactions: [{ type: 'bridge' }] }))).toBe(true);
  expect(registry.isQuickBuyTransaction(transaction({ type: 'simpleSend' }))).toBe(false);
  registry.endQuickBuySubmission();
  registry.endQuickBuySubmission();
  registry.beginQuickBuySubmission();
  expect(registry.hasPendingQuickBuySubmission()).toBe(true);
  registry.endQuickBuySubmission();

  for (let index = 0; index <= 50; index++) {
    registry.trackQuickBuyTrade(`id-${index}`, record);
    registry.markQuickBuyTradeSettled(`id-${index}`);
  }
  const isKnown = (id: string) => registry.isQuickBuyTransaction(transaction({ id }));
  expect([isKnown('id-0'), isKnown('id-1'), isKnown('id-50')]).toEqual([false, true, true]);
  expect(registry.getTrackedQuickBuyTradeIds()).toBe(registry.getTrackedQuickBuyTradeIds());
});

it('suggests the other token', () => {
  const pay = (held: (typeof ether)[], chainId: string, target = dollar) =>
    selectDefaultSourceToken(held, chainId, target)?.symbol;
  expect(pay([dollar, ether], '0x1')).toBe('ETH');
  expect(pay([dollar], '0x1')).toBe('USDC');
  expect(selectDefaultSourceToken([arbitrumDollar, ether], '0xa4b1', dollar)).toBe(arbitrumDollar);
  const receive = (sold: typeof ether) => selectDefaultReceiveToken(getReceiveTokenCandidates(sold.chainId), sold);
  expect(receive(dollar)).toMatchObject({ symbol: 'ETH', chainId: '0x1' });
  expect(receive(ether)).toMatchObject({ symbol: 'USDC', chainId: '0x1' });
  const coin = getNativeSourceToken(SolScope.Mainnet);
  expect(receive(coin)).toMatchObject({ symbol: 'USDC', chainId: SolScope.Mainnet });
  expect(receive({ ...coin, address: `${SolScope.Mainnet}/token:meme` })).toMatchObject({ address: coin.address });
  expect(getReceiveTokenCandidates().at(-1)?.chainId).toBe(BtcScope.Mainnet);
  const onSolana = { address: 'a', chainId: SolScope.Mainnet, symbol: 'X' };
  expect(isSameAsset(onSolana, { ...onSolana, address: 'b' })).toBe(true);
  expect(isSameAsset({ ...onSolana, chainId: '0x1' }, { ...onSolana, chainId: '0x1', address: 'b' })).toBe(false);
});

it('calculates a share of a balance, and leaves enough of a native coin for the fee', () => {
  const share = (percent: number, reserve?: string, balance = '1.23456789') =>
    takeShareOfBalance({ balance, percent, reserve, decimals: 6 });
  expect([share(25), share(100), share(100, '0.01'), share(50, '0.01')]).toEqual([
    '0.308641',
    '1.234567',
    '1.224567',
    '0.617283',
  ]);
  expect([share(100, '2'), share(10, undefined, '0')]).toEqual([undefined, undefined]);
});

it('accepts only quick amounts that can be traded', () => {
  const dollars = { currency: 'usd', usdToCurrentCurrencyRate: 1 };
  expect(validateQuickBuyEditAmounts([9_999_999, 10_000_000, 0, Number.NaN], [100, 100.5, 0, 1], dollars)).toEqual({
    buyErrors: [null, 'buy_below_max', 'buy_above_zero', 'buy_above_zero'],
    sellErrors: [null, 'sell_below_max', 'sell_above_zero', null],
    isValid: false,
  });
  expect([getBuyAmountMaxValid('eur', 0), getBuyAmountMaxValid('jpy', 150)]).toEqual([10_000_000, 1_000_000_000]);
  expect(getDefaultQuickAmounts({ currency: 'jpy', usdToCurrentCurrencyRate: 150 }).buyAmounts).toEqual([
    1_000, 5_000, 10_000, 25_000,
  ]);
});

it('parses a custom quick amount as it was meant, or not at all', () => {
  const typed = ['1,000', '1.000.000', '0,5', '12.50', '1e3', '1,00,000', '', '0x10'];
  expect(typed.map(readQuickAmount)).toEqual([1000, 1_000_000, 0.5, 12.5, ...Array(4).fill(Number.NaN)]);
});

it.each([
  [3442.3456, 1, '1 ETH = 3,442.35 USDC'],
  [1, 3442.3456, '1 ETH = 0.00029 USDC'],
  [0.00005, 1, '1 ETH = 0.0₄5 USDC'],
  [0.000001, 1, '1 ETH = < 0.00001 USDC'],
  [0, 1, undefined],
])('formats a rate of %s to %s as %s', (from, to, text) => {
  const price = (symbol: string, currencyExchangeRate: number) => ({ symbol, currencyExchangeRate });
  expect(formatExchangeRate(price('ETH', from), price('USDC', to))).toBe(text);
});

it('reports trades under the feature that opened the sheet', () => {
  const features = ['asset_details', 'trader_feed', 'explore_now', 'deep_link', undefined].map(getQuickBuyFeatureId);
  const { QUICK_BUY_TOKEN_DETAILS, QUICK_BUY_FOLLOW_TRADING, QUICK_BUY_EXPLORE, UNKNOWN } = FeatureId;
  expect(features).toEqual([QUICK_BUY_TOKEN_DETAILS, QUICK_BUY_FOLLOW_TRADING, QUICK_BUY_EXPLORE, UNKNOWN, UNKNOWN]);
  expect(buildQuickBuySharedAnalyticsProperties({ source: '', marketCap: 0 })).toEqual({ market_cap: 0 });
  expect(narrowQuickBuyOriginalEntryPoint('profile_position')).toBeUndefined();
});

it("uses a token's own name, whatever the link that opened the sheet calls it", () => {
  const target = {
    tokenAddress: `0x${'ab'.repeat(20)}`,
    tokenSymbol: 'USDC',
    tokenName: 'USD Coin',
    chain: 'eip155:1',
  };
  const own = { symbol: 'TRAP', name: 'Trap', decimals: 6 };
  expect(toTargetToken(target, { known: own })).toMatchObject(own);
  expect(toTargetToken(target, { listed: own })).toMatchObject(own);
  expect(toTargetToken(target, { listed: { decimals: 6 } })).toMatchObject({ symbol: 'USDC', name: 'USD Coin' });
});
