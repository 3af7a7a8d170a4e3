import type { BridgeToken } from '@nembra/bridge-controller';
import { formatChainIdToCaip } from '@nembra/primitives';
import { expect, it } from 'vitest';
import { getSwapDestToken } from '~/util/swaps';
import { buildBatchSellQuoteRequestData } from './review/requests';
import { formatQuoteDisplayValue, getFinalReviewQuoteData, sumReceived } from './review/tokenData';
import {
  BATCH_SELL_DESTINATION_TOKENS,
  buildBatchSellEligibleChains,
  SUPPORTED_BATCH_SELL_CHAIN_IDS,
  sortBatchSellTokens,
} from './select/tokens';
import { DEFAULT_BATCH_SELL_SLIPPAGE, getBatchSellSlippage } from './slippage';

const token = (symbol: string, tokenFiatAmount: number | undefined, chainId = '0x1'): BridgeToken => {
  const address = `0x${symbol.charCodeAt(0).toString(16).repeat(20)}`;
  return {
    address,
    chainId,
    symbol,
    decimals: 6,
    tokenFiatAmount,
    assetId: `eip155:${Number(chainId)}/erc20:${address}`,
  };
};
const [a, b, c] = [token('A', 5), token('B', undefined), token('C', 5)];

it('sorts tokens by value, and equal ones by name in either order', () => {
  const symbols = (order?: 'asc' | 'desc') => sortBatchSellTokens([c, b, a], order).map(({ symbol }) => symbol);
  expect([symbols(), symbols('asc')]).toEqual([
    ['A', 'C', 'B'],
    ['B', 'A', 'C'],
  ]);
  const chains = buildBatchSellEligibleChains([a, token('D', 5, '0x2105'), token('E', 9, '0xa4b1')]);
  expect(chains.map(({ chainId }) => chainId)).toEqual(['eip155:42161', 'eip155:8453', 'eip155:1']);
});

it('has a token to sell for on each of its networks', () => {
  const served = BATCH_SELL_DESTINATION_TOKENS.map(({ chainId }) => formatChainIdToCaip(chainId));
  expect(served).toEqual(SUPPORTED_BATCH_SELL_CHAIN_IDS);
});

it('requests quotes only for tokens with an amount, each with its own slippage', () => {
  const build = (changes: object = {}) =>
    buildBatchSellQuoteRequestData({
      batchSellSlippages: { [a.assetId!]: 'abc', [b.assetId!]: undefined },
      batchSellSourceTokenAmounts: { [a.assetId!]: '1.5', [b.assetId!]: '2', [c.assetId!]: '0' },
      destToken: getSwapDestToken('0x1'),
      smartTransactionsEnabled: false,
      sourceTokens: [a, b, c, token('D', 1)],
      walletAddress: '0x01',
      ...changes,
    });
  expect(build().map(({ quoteRequest }) => [quoteRequest.srcTokenAmount, quoteRequest.slippage])).toEqual([
    ['1500000', undefined],
    ['2000000', undefined],
  ]);
  expect(build({ batchSellSlippages: {} })[0]?.quoteRequest.slippage).toBe(Number(DEFAULT_BATCH_SELL_SLIPPAGE));
  expect([build({ destToken: undefined }), build({ walletAddress: undefined })]).toEqual([[], []]);
  // A key with the value undefined means automatic slippage.
  expect([getBatchSellSlippage({ x: undefined }, 'x'), getBatchSellSlippage({}, 'x')]).toEqual([
    undefined,
    DEFAULT_BATCH_SELL_SLIPPAGE,
  ]);
});

it('takes the network fee off both sums that the sales bring', () => {
  const dest = {
    normalizedAmount: '60',
    valueInCurrency: '120',
    minAmountNormalized: '50',
    minAmountValueInCurrency: '100',
  };
  const sold = [{ quote: { quote: { dest } } }, { quote: { quote: { dest } } }] as never;
  expect(sumReceived(sold, 'amount', '1.5')).toEqual({ amount: '118.5', valueInCurrency: '237' });
  expect(sumReceived(sold, 'minimum', '1.5')).toEqual({ amount: '98.5', valueInCurrency: '197' });
  expect(sumReceived(sold, 'amount')).toEqual({ amount: '120', valueInCurrency: '240' });
});

it.each([
  ['5', '0', '5 A'],
  ['5', undefined, '5 A'],
  ['0', '0', '$0'],
  [undefined, undefined, '-'],
  ['5', '10', '$10'],
])('formats an amount of %s worth %s as %s', (amount, valueInCurrency, text) => {
  expect(formatQuoteDisplayValue({ amount, valueInCurrency, symbol: 'A', currency: 'USD' })).toBe(text);
});

it('lists only the tokens that will be sold in the final review', () => {
  const data = { key: '', tokenSymbol: '', isLoading: false, isQuoteUnavailable: false };
  const tokenDataByAssetId = {
    [a.assetId!]: data,
    [b.assetId!]: { ...data, isQuoteUnavailable: true },
    [c.assetId!]: { ...data, isLoading: true },
  };
  const list = (isLoading: boolean) =>
    getFinalReviewQuoteData({ isLoading, sourceTokens: [a, b, c], tokenDataByAssetId }).sourceTokens;
  expect([list(true), list(false)]).toEqual([[a, b, c], [a]]);
});
