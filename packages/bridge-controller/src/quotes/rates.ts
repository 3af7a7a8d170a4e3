/*
 * Finds an asset's price in the user's currency and in US dollars. Fetched rates come first;
 * otherwise the asset's chain decides between the EVM sources, which price tokens through the
 * chain's coin, and the direct prices of non-EVM assets. An unknown price gives an object without
 * rates, so callers can read its fields without a check.
 */
import {
  type CaipAssetType,
  formatChainIdToHex,
  getChainIdOfAsset,
  getNativeAssetForChainId,
  isNonEvmChainId,
  isSameHex,
  parseCaipAssetType,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { toText } from './amounts';
import type { AssetExchangeRate, RateState } from './types';

/**
 * Shared by many results, hence frozen: a change by one caller would show up in the others.
 */
const NO_RATE: AssetExchangeRate = Object.freeze({});

/** The price of one whole token, from the first source that has it. */
export function selectExchangeRateByAssetId(state: RateState, assetId: string | undefined): AssetExchangeRate {
  if (!assetId) return NO_RATE;
  // Tries the lower-case key before the exact one. An entry with only one of the two rates is
  // passed over in favour of the sources below.
  const fetched = [assetId.toLowerCase(), assetId]
    .map((key) => state.assetExchangeRates?.[key])
    .find((rate) => rate?.exchangeRate && rate.usdExchangeRate);
  if (fetched) return fetched;
  return isNonEvmChainId(getChainIdOfAsset(assetId)) ? readNonEvmRate(state, assetId) : readEvmRate(state, assetId);
}

function readEvmRate({ currencyRates = {}, marketData = {} }: RateState, assetId: string): AssetExchangeRate {
  const { assetNamespace, assetReference, chainId } = parseCaipAssetType(assetId);
  if (assetNamespace === 'slip44') {
    const rates = currencyRates[symbolOf(chainId)];
    return { exchangeRate: toRate(rates?.conversionRate), usdExchangeRate: toRate(rates?.usdConversionRate) };
  }
  const entry = getEvmTokenExchangeRateForAddress(marketData[formatChainIdToHex(chainId)], assetReference);
  const rates = currencyRates[entry?.currency ?? symbolOf(chainId)];
  if (!entry?.price || !rates) return NO_RATE;
  // Converts through the coin: a token at 0.0005 coins, with the coin at 2000, is worth 1.
  const price = new BigNumber(entry.price);
  return {
    exchangeRate: toText(price.times(rates.conversionRate ?? 0)),
    usdExchangeRate: toText(price.times(rates.usdConversionRate ?? 0)),
  };
}

function readNonEvmRate({ conversionRates = {}, currencyRates = {} }: RateState, assetId: string): AssetExchangeRate {
  const rate = conversionRates[assetId as CaipAssetType]?.rate;
  if (!rate) return NO_RATE;
  // Both rates price the same coin, so any complete pair gives the ratio between the currencies.
  // With a coin at 1800 and 2000 dollars, a rate of 90 becomes 90 × 2000 / 1800 = 100 dollars.
  // Multiplying first keeps the rounding of the division out of the product.
  const known = Object.values(currencyRates).find((rates) => rates.conversionRate && rates.usdConversionRate);
  return {
    exchangeRate: toText(new BigNumber(rate)),
    usdExchangeRate: known && toText(new BigNumber(rate).times(known.usdConversionRate!).div(known.conversionRate!)),
  };
}

function getEvmTokenExchangeRateForAddress<Entry>(
  market: Record<string, Entry> | undefined,
  address: string,
): Entry | undefined {
  return Object.entries(market ?? {}).find(([key]) => isSameHex(key, address))?.[1];
}

/**
 * Zero counts as unknown, just like null.
 */
const toRate = (rate: number | null | undefined) => (rate ? toText(new BigNumber(rate)) : undefined);

function symbolOf(chainId: string): string {
  try {
    return getNativeAssetForChainId(chainId).symbol;
  } catch {
    return '';
  }
}
