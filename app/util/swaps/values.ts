import type { BridgeToken } from '@nembra/bridge-controller';
import {
  formatChainIdToHex,
  getCurrencyDigits,
  type Hex,
  isHex,
  isNativeAddress,
  isNonEvmChainId,
  isSameAddress,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { formatCurrency } from './formats';

type Amount = string | number;

/** Prices from the store. */
export type TokenRates = {
  /** Prices in each chain's native coin, by hex chain id and token address. */
  evmMultiChainMarketData: Record<Hex, Record<string, { price?: number }>> | undefined;
  networkConfigurationsByChainId: Record<string, { nativeCurrency: string }>;
  /** By the symbol of a chain's native coin. */
  evmMultiChainCurrencyRates: Record<string, NativeRates> | undefined;
  /** By asset id. */
  nonEvmMultichainAssetRates: Record<string, { rate?: Amount }> | undefined;
};
type NativeRates = { conversionRate: number | null; usdConversionRate?: number | null };
type PricedToken = Pick<BridgeToken, 'address' | 'chainId' | 'currencyExchangeRate'>;

export function convertFiatToUsd(
  amount: Amount,
  conversionRate: number | null | undefined,
  usdConversionRate: number | null | undefined,
): number | undefined {
  if (!conversionRate || !usdConversionRate) return undefined;
  return new BigNumber(amount).times(usdConversionRate).div(conversionRate).toNumber();
}

export function calcUsdAmountFromFiat({
  tokenFiatValue,
  chainId,
  networkConfigurationsByChainId,
  evmMultiChainCurrencyRates = {},
}: Pick<TokenRates, 'networkConfigurationsByChainId' | 'evmMultiChainCurrencyRates'> & {
  tokenFiatValue: Amount;
  chainId: string;
}): number | undefined {
  const isComplete = (rates: NativeRates | undefined) => rates?.conversionRate && rates.usdConversionRate;
  const own = evmMultiChainCurrencyRates[networkConfigurationsByChainId[chainId]?.nativeCurrency ?? ''];
  const rates = isComplete(own) ? own : Object.values(evmMultiChainCurrencyRates).find(isComplete);
  return convertFiatToUsd(tokenFiatValue, rates?.conversionRate, rates?.usdConversionRate);
}

export function exchangeRateFromMarketData(
  chainId: string,
  tokenAddress: string,
  marketData: TokenRates['evmMultiChainMarketData'],
): number | undefined {
  return isHex(chainId) && isHex(tokenAddress) ? marketData?.[chainId]?.[tokenAddress]?.price : undefined;
}

/** The price of one whole token in the user's currency. */
export function calcTokenFiatRate({
  token,
  evmMultiChainMarketData,
  networkConfigurationsByChainId,
  evmMultiChainCurrencyRates = {},
  nonEvmMultichainAssetRates = {},
}: TokenRates & { token: PricedToken | undefined }): number | undefined {
  if (!token) return undefined;
  const { address, chainId, currencyExchangeRate } = token;
  if (isNonEvmChainId(chainId)) {
    const rate = nonEvmMultichainAssetRates[address]?.rate;
    return rate ? Number(rate) : currencyExchangeRate;
  }
  const hexChainId = formatChainIdToHex(chainId);
  const symbol = networkConfigurationsByChainId[hexChainId]?.nativeCurrency ?? '';
  const conversionRate = evmMultiChainCurrencyRates[symbol]?.conversionRate;
  if (!conversionRate) return currencyExchangeRate;
  if (isNativeAddress(address)) return conversionRate;
  const market = evmMultiChainMarketData?.[hexChainId] ?? {};
  const price = (market[address] ?? Object.entries(market).find(([key]) => isSameAddress(key, address))?.[1])?.price;
  return price ? new BigNumber(price).times(conversionRate).toNumber() : currencyExchangeRate;
}

type Valued = TokenRates & { token: PricedToken | undefined; amount: string | undefined };

export function calcTokenFiatValue({ amount, ...rates }: Valued): number {
  const rate = calcTokenFiatRate(rates);
  const isFigure = amount !== undefined && Number.isFinite(Number(amount));
  return isFigure && amount && rate ? new BigNumber(amount).times(rate).toNumber() : 0;
}

export function getDisplayCurrencyValue({ currentCurrency, ...valued }: Valued & { currentCurrency: string }): string {
  if (!valued.token || !valued.amount) return formatCurrency('0', currentCurrency);
  const value = calcTokenFiatValue(valued);
  const least = 10 ** -getCurrencyDigits(currentCurrency);
  const isShown = value >= least || value === 0;
  return isShown ? formatCurrency(value, currentCurrency) : `< ${formatCurrency(least, currentCurrency)}`;
}

/** Parses a price impact in percent. A text that is not a number counts as no impact. */
export const parsePriceImpact = (amount: string | undefined): number | undefined => {
  const impact = amount ? Number(amount) : Number.NaN;
  return Number.isFinite(impact) ? impact : undefined;
};

export const exceedsPriceImpactErrorThreshold = (impact: number | undefined, threshold: number | undefined): boolean =>
  impact !== undefined && threshold !== undefined && impact > threshold;

/** "7.50" is "7.5", and "10.00" is "10". */
export const trimTrailingZeros = (text: string): string =>
  text.includes('.') ? text.replace(/0+$/, '').replace(/\.$/, '') : text;
