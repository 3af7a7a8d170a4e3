import type { BridgeToken, SecurityDataType } from '@nembra/bridge-controller';
import { expect, it } from 'vitest';
import {
  buildQuoteRequest,
  findTradeStop,
  formatFiatInputAmount,
  formatPriceImpact,
  formatTokenInputAmountFromFiat,
  getPriceImpactThresholds,
  hasMissingPriceData,
  isQuoteExpired,
  isTradeBeingSubmitted,
  releaseTradeGuard,
  submitTradeOnce,
  TradeStop,
} from './index';

const quoteOf = (amount: string | undefined) => ({ quote: { priceData: { priceImpact: { amount } } } }) as never;

it.each([
  { impact: '1', verdict: 'Verified', stop: undefined },
  { impact: '0', verdict: undefined, stop: undefined },
  { impact: undefined, verdict: 'Malicious', stop: TradeStop.TokenWarning },
  { impact: undefined, verdict: 'Malicious', answered: TradeStop.TokenWarning, stop: TradeStop.MissingPrice },
  { impact: '26', verdict: 'Spam', answered: TradeStop.TokenWarning, stop: TradeStop.PriceImpact },
  { impact: '25', verdict: undefined, stop: undefined },
  { impact: '99', verdict: undefined, answered: TradeStop.PriceImpact, stop: undefined },
])(
  'asks $stop of an impact of $impact and the verdict $verdict after $answered',
  ({ impact, verdict, answered, stop }) => {
    const destToken = { securityData: { type: verdict as SecurityDataType } };
    // Without a flag, the built-in thresholds apply.
    const thresholds = getPriceImpactThresholds({});
    expect(findTradeStop({ quote: quoteOf(impact), destToken, thresholds }, answered)).toBe(stop);
  },
);

it.each([
  { ageMs: 29_000, isExpired: false },
  { ageMs: 9 * 3_600_000, isExpired: true },
  // The clock was set back after the fetch.
  { ageMs: -3_600_000, isExpired: true },
])('a quote that is $ageMs ms old has expired: $isExpired', ({ ageMs, isExpired }) => {
  expect(isQuoteExpired(false, 30_000, Date.now() - ageMs)).toBe(isExpired);
});

it('treats the number 0 as a missing price, and the string "0" as a known one', () => {
  const read = (amount: unknown) => hasMissingPriceData({ quote: { priceData: { priceImpact: { amount } } } } as never);
  expect([undefined, null, '', 0, '0', '0.5'].map(read)).toEqual([true, true, true, true, false, false]);
  expect(['1.50', '12.345%', '-0.3%', 'much', undefined].map(formatPriceImpact)).toEqual([
    '1.5%',
    '12.345%',
    '0%',
    '0%',
    '0%',
  ]);
});

it('converts fiat to tokens without rounding up, and tokens to fiat with two decimals', () => {
  const toTokens = (fiatAmount: string, tokenFiatRate: number, tokenDecimals: number) =>
    formatTokenInputAmountFromFiat({ fiatAmount, tokenFiatRate, tokenDecimals });
  expect(toTokens('10', 3, 6)).toBe('3.333333');
  expect(toTokens('0.01', 90_000, 18)).toBe('0.000000111111111111');
  expect([toTokens('', 3, 6), toTokens('1', 0, 6)]).toEqual([undefined, undefined]);
  expect([formatFiatInputAmount('1.23456', 2000), formatFiatInputAmount('0.1', 2.005)]).toEqual(['2469.12', '0.2']);
});

it('requests quotes in smallest units, and omits the slippage when it is set to auto', () => {
  const token: BridgeToken = { address: '0x01', chainId: '0xa4b1', symbol: 'A', decimals: 6 };
  const ask = (sourceTokenAmount: string, slippage?: string) =>
    buildQuoteRequest({ sourceToken: token, destToken: token, sourceTokenAmount, slippage, walletAddress: '0xme' });
  expect(['', '.', '0', '0.0000001'].map((amount) => ask(amount))).toEqual([null, null, null, null]);
  expect(ask('0.000001', '0.5')).toMatchObject({ srcChainId: '42161', srcTokenAmount: '1', slippage: 0.5 });
  expect(ask('1000000000000000000000')?.srcTokenAmount).toBe('1000000000000000000000000000');
  expect(ask('1', 'auto')).not.toHaveProperty('slippage');
});

it('sends one trade for two presses, and allows the next once the first has failed', async () => {
  const sent: number[] = [];
  const send = (id: number, error?: Error) =>
    submitTradeOnce(async () => {
      sent.push(id);
      await Promise.resolve();
      if (error) throw error;
      return id;
    });
  const first = send(1, new Error('refused'));
  await expect(send(2)).resolves.toBeUndefined();
  await expect(first).rejects.toThrow('refused');
  await expect(send(3)).resolves.toBe(3);
  expect(sent).toEqual([1, 3]);
});

it('does not block trades after the wallet of a pending one was erased', async () => {
  let answer = () => {};
  const lost = submitTradeOnce(() => new Promise<void>((resolve) => (answer = resolve)));
  releaseTradeGuard();
  const next = submitTradeOnce(async () => {
    answer();
    await lost;
    return isTradeBeingSubmitted();
  });
  await expect(next).resolves.toBe(true);
});
