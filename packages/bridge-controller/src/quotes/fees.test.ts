/*
 * Pins down the arithmetic for quotes with small, hand-checkable figures: sums, fees, gas, price
 * impact, durations, default slippage and the choice of exchange rates. The inputs are partial
 * objects cast to the full types, holding little more than the fields that the tested function
 * reads. Expected amounts are strings, because the functions return decimal text and not numbers.
 * The last test covers the merging of server data into a quote.
 */
import { expect, it } from 'vitest';
import { formatEtaInMinutes, sumAmounts } from './amounts';
import { getDefaultSlippagePercentage } from './defaults';
import { calcPriceImpact, calcRelayerFee, calcSentAmount, calcTotalGasFee, judgePriceImpact } from './fees';
import { mergeQuoteMetadata } from './metadata';
import { selectExchangeRateByAssetId } from './rates';
import type { QuoteResponse } from './types';

const ETHER = 'eip155:1/slip44:60';
const gas = (assetId: string, amount: string) => ({ asset: { assetId } as never, amount, usd: '1' });

// The ether amounts 1 and 2 add up to 3. Ether and a token have no common amount, so only the
// dollars remain. An empty input gives undefined, not zero.
it('adds amounts of one asset, but only the values of several', () => {
  expect(sumAmounts([gas(ETHER, '1'), undefined], gas(ETHER, '2'))).toEqual({
    asset: { assetId: ETHER },
    amount: '3',
    usd: '2',
  });
  expect(sumAmounts(gas(ETHER, '1'), gas('eip155:1/erc20:0x01', '2'))).toEqual({ usd: '2' });
  expect(sumAmounts([], undefined)).toBeUndefined();
});

// The first value is 1.002 ether in wei, which leaves 0.002 after the sent ether. The second is
// exactly one ether, so nothing is left and there is no fee.
it.each([
  { value: '0xde7d1b0f0f10000', fee: '0.002' },
  { value: '0xde0b6b3a7640000', fee: undefined },
])('a trade that sends $value beside one ether has a relayer fee of $fee', ({ value, fee }) => {
  const response = {
    quote: { srcAsset: { address: '', assetId: ETHER } },
    trade: { value },
  } as unknown as QuoteResponse;
  expect(calcRelayerFee({ amount: '1' }, response, {})?.amount).toBe(fee);
});

// 10 plus the `txFee` of 2 is 12. If the entry `other` were added, the sum would be NaN.
it('ignores unknown fee types, which were never checked', () => {
  const srcAsset = { assetId: ETHER, decimals: 0 };
  const feeData = { txFee: { amount: '2', asset: srcAsset }, other: { amount: 'NaN', asset: srcAsset } };
  expect(calcSentAmount({ srcTokenAmount: '10', srcAsset, feeData } as never, {}).amount).toBe('12');
});

// 21,000 gas at 2 gwei are 42,000 gwei, or 0.000042 coins. An L1 fee alone gives no amount, since
// the trade's own gas is unknown.
it('calculates gas exactly, and none without a limit', () => {
  expect(calcTotalGasFee({ tradeGasLimit: 21_000, feePerGasInDecGwei: '2' }).amount).toBe('0.000042');
  expect(calcTotalGasFee({ l1GasFeesInHexWei: '0x1' }).amount).toBeUndefined();
});

it('returns the difference in value between both sides', () => {
  const impact = calcPriceImpact({ sentAmount: { usd: '100' }, toTokenAmount: { usd: '98.5', valueInCurrency: 'x' } });
  expect(impact).toEqual({ usd: '1.5', valueInCurrency: undefined });
});

// Receiving 60 for 100 is a loss of 40, which replaces a claim of 0.1 but not one of 45. A loss of
// 5 is within the margin of 10, so the claim stands, as it does when a price is missing.
it.each([
  { told: 0.1, received: '60', impact: '40' },
  { told: 0.1, received: '95', impact: '0.1' },
  { told: '45', received: '60', impact: '45' },
  { told: 0.1, received: undefined, impact: '0.1' },
  { told: undefined, received: '60', impact: undefined },
])('a quote that claims an impact of $told and returns $received for 100 has an impact of $impact', (quote) => {
  const worths = { sentAmount: { usd: '100' }, toTokenAmount: { usd: quote.received } };
  expect(judgePriceImpact(quote.told, worths)).toBe(quote.impact);
});

// Halves round up: 90 seconds are 1.5 minutes and become 2.
it.each([
  [59, '< 1'],
  [60, '1'],
  [90, '2'],
  [150, '3'],
])('%i seconds are %s minutes', (seconds, text) => {
  expect(formatEtaInMinutes(seconds)).toBe(text);
});

// The rows are, in order: different chains, Solana under two spellings of its id, two listed
// tokens written in another case, and a token that isn't on the list.
it.each([
  [{ srcChainId: '0x1', destChainId: '0xa' }, 0.5],
  [{ srcChainId: 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp', destChainId: '1151111081099710' }, undefined],
  [{ srcChainId: '0x1', destChainId: '1', srcTokenAddress: '0xA', destTokenAddress: '0xb' }, 0.5],
  [{ srcChainId: '0x1', destChainId: '1', srcTokenAddress: '0xA', destTokenAddress: '0xc' }, 2],
])('the slippage for %o is %s', (request, slippage) => {
  expect(getDefaultSlippagePercentage(request, ['0xa', '0xB'])).toBe(slippage);
});

// The entry for ether lacks `usdExchangeRate`, so the rates of the native currency are used in its
// place.
it('finds a price by a lower-case id, and skips one that is missing in dollars', () => {
  const full = { exchangeRate: '2', usdExchangeRate: '3' };
  const state = { assetExchangeRates: { 'eip155:1/erc20:0xab': full, [ETHER]: { exchangeRate: '1' } } };
  expect(selectExchangeRateByAssetId(state, 'eip155:1/erc20:0xAB')).toBe(full);
  const currencyRates = { ETH: { conversionRate: 1800, usdConversionRate: 2000 } };
  expect(selectExchangeRateByAssetId({ ...state, currencyRates }, ETHER)).toEqual({
    exchangeRate: '1800',
    usdExchangeRate: '2000',
  });
});

it('never lets a server change the prototype of all objects', () => {
  // The text must go through `JSON.parse`, which creates an own property named `__proto__`. In an
  // object literal the same key would set the prototype, and the merge would have no such key to
  // copy.
  const hostile = JSON.parse(
    '{"quote":{"src":{},"dest":{},"feeData":{"network":[],"relayer":[],"txFee":[]},"__proto__":{"stolen":true}}}',
  );
  // Shows that the merge ran and returned something; otherwise the next two checks could pass
  // without testing it.
  expect(Object.keys(mergeQuoteMetadata(hostile, {})).length).toBeGreaterThan(0);
  expect(({} as { stolen?: boolean }).stolen).toBeUndefined();
  expect((mergeQuoteMetadata(hostile, {}) as { quote: { stolen?: boolean } }).quote.stolen).toBeUndefined();
});
