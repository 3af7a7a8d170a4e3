import type { Hex } from '@nembra/primitives';
import { toWholeUnits } from './amounts';
import type { CurrencyRates, MarketDataByChain } from './types';

/**
 * The value of a balance, using the rate of the chain's coin. If `symbol` is given, a native coin needs no market
 * record.
 */
export function getFiatBalanceForEvmToken(
  rawBalance: Hex,
  decimals: number,
  marketData: MarketDataByChain,
  currencyRates: CurrencyRates,
  chainId: Hex,
  tokenAddress: Hex,
  nativeCurrencySymbol?: string,
): { balance: number; conversionRate: number } | undefined {
  const record = marketData[chainId]?.[tokenAddress];
  const symbol = record?.price === undefined ? nativeCurrencySymbol : record.currency;
  const conversionRate = symbol === undefined ? undefined : currencyRates[symbol]?.conversionRate;
  if (!conversionRate) return undefined;
  return { balance: toWholeUnits(rawBalance, decimals) * (record?.price ?? 1) * conversionRate, conversionRate };
}
