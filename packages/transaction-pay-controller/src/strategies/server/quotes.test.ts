import { expect, it } from 'vitest';
import { NATIVE_TOKEN_ADDRESS } from '../../constants';
import type { TransactionPayControllerMessenger } from '../../types';
import { normalizeQuote } from './quotes';
import { ServerTradeType } from './serverApi';

const from = '0x00000000000000000000000000000000000000a1';
const unknown = '0x00000000000000000000000000000000000000b1';
const answers: Record<string, object> = {
  'CurrencyRateController:getState': { currencyRates: { ETH: { conversionRate: 1000, usdConversionRate: 2000 } } },
  'NetworkController:getNetworkConfigurationByChainId': { nativeCurrency: 'ETH' },
  'RemoteFeatureFlagController:getState': { remoteFeatureFlags: {} },
  'TokenRatesController:getState': { marketData: {} },
  'TokensController:getState': { allTokens: {} },
  // Chosen from a list, and held by nobody here.
  'TransactionPayController:getState': {
    transactionData: { 1: { paymentToken: { address: unknown, chainId: '0x1', decimals: 1 } } },
  },
  'TransactionPayController:getServices': { kusdAddresses: {} },
};
const messenger = { call: (action: string) => answers[action] } as unknown as TransactionPayControllerMessenger;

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
  const body = { target: { chainId: 1, token }, tradeType: ServerTradeType.ExactInput };
  const result = { status: 'fulfilled', provider: 'one', quote } as const;
  await expect(normalizeQuote(result, request, body, {} as never, messenger)).resolves.toMatchObject(arrival);
});
