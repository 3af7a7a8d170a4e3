/*
 * Checks what two quote readers report as arriving, with one fake messenger in place of the
 * controllers. The messenger finds its answer by action name alone and ignores the other
 * arguments. Its state has a price for ETH and none for the unknown token, whose single decimal
 * comes from the chosen payment token. The first test runs the server's reader with a priced and
 * an unpriced token, the second the relay's reader with matching and conflicting decimals.
 */
import { expect, it } from 'vitest';
import { CHAIN_ID_HYPERCORE, NATIVE_TOKEN_ADDRESS } from '../constants';
import type { TransactionPayControllerMessenger } from '../types';
import { normalizeQuote as readRelay } from './relay/quotes';
import { normalizeQuote } from './server/quotes';
import { ServerTradeType } from './server/serverApi';

const from = '0x00000000000000000000000000000000000000a1';
const unknown = '0x00000000000000000000000000000000000000b1';
/**
 * ETH is worth 1000 in the user's currency and 2000 in dollars, so a mix-up of the two rates would
 * show.
 */
const answers: Record<string, object> = {
  'CurrencyRateController:getState': { currencyRates: { ETH: { conversionRate: 1000, usdConversionRate: 2000 } } },
  'NetworkController:getNetworkConfigurationByChainId': { nativeCurrency: 'ETH' },
  'RemoteFeatureFlagController:getState': { remoteFeatureFlags: {} },
  'TokenRatesController:getState': { marketData: {} },
  'TokensController:getState': { allTokens: {} },
  // Chosen from a list; the account holds none of it.
  'TransactionPayController:getState': {
    transactionData: { 1: { paymentToken: { address: unknown, chainId: '0x1', decimals: 1 } } },
  },
  'TransactionPayController:getServices': { kusdAddresses: {} },
};
const messenger = { call: (action: string) => answers[action] } as unknown as TransactionPayControllerMessenger;

// In the first case 35 * 10^16 raw units at 18 decimals are 0.35 ETH: 700 dollars, or 350 at the
// other rate. In the second, 70 raw units at one decimal are 7. Both formatted amounts disagree
// with the raw ones, so relying on them would fail.
it.each([
  {
    name: 'what the quote brings, and not what was typed',
    token: NATIVE_TOKEN_ADDRESS,
    output: { raw: String(35n * 10n ** 16n), formatted: '1' },
    arrival: { targetAmount: { usd: '700', fiat: '350' } },
  },
  {
    name: 'tokens where they have no price',
    token: unknown,
    output: { raw: '70', formatted: '7000' },
    arrival: { targetAmount: { usd: '0', fiat: '0' }, unpricedTarget: '7' },
  },
] as const)('of all that is paid, $name arrives', async ({ arrival, output, token }) => {
  const quote = {
    ...{ id: '1', gasless: true, steps: [], duration: 0, fees: { nembra: '0', provider: '0' } },
    input: { raw: '1', formatted: '1' },
    output,
  };
  const request = { from, sourceChainId: '0x1', sourceTokenAddress: NATIVE_TOKEN_ADDRESS } as never;
  const target = { chainId: 1, token };
  const body = { amount: '1', recipient: from, target, tradeType: ServerTradeType.ExactInput } as const;
  const result = { status: 'fulfilled', provider: 'one', quote } as const;
  await expect(normalizeQuote(result, request, body, {} as never, messenger)).resolves.toMatchObject(arrival);
});

it('a token without a price is shown as unpriced, whatever the relay says about its value and decimals', async () => {
  const move = (chainId: string, address: string, amount: string, amountFormatted: string, decimals: number) => ({
    ...{ amount, amountFormatted, amountUsd: '50' },
    currency: { chainId: Number(chainId), address, decimals },
  });
  const request = {
    ...{ from, isHyperliquidSource: true, sourceChainId: CHAIN_ID_HYPERCORE, sourceTokenAddress: NATIVE_TOKEN_ADDRESS },
    ...{ targetAmountMinimum: '0', targetChainId: '0x1', targetTokenAddress: unknown },
  } as const;
  const quoteOf = (formatted: string, decimals: number) => ({
    steps: [{ requestId: '1', items: [] }],
    fees: {},
    details: {
      currencyIn: move(CHAIN_ID_HYPERCORE, NATIVE_TOKEN_ADDRESS, '5000000000', '50', 8),
      currencyOut: move('0x1', unknown, '70', formatted, decimals),
    },
    request: { amount: '5000000000', tradeType: 'EXACT_INPUT' },
  });
  const read = (quote: object) => readRelay(quote as never, request as never, { messenger, transaction: {} } as never);
  // 70 raw units at one decimal give 7, in line with the known decimals. The 50 dollars in the
  // relay's answer must not turn this into a priced amount.
  await expect(read(quoteOf('7', 1))).resolves.toMatchObject({ unpricedTarget: '7' });
  // 70 with no decimals is consistent in itself but contradicts the one decimal known here, so the
  // quote is refused.
  await expect(read(quoteOf('70', 0))).rejects.toThrow('amountFormatted');
});
