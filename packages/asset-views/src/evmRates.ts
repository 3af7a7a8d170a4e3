import type { AssetPrice, MarketDataDetails } from '@nembra/asset-records';
import { getChainIdOfAsset, keysOf, NATIVE_ASSETS } from '@nembra/primitives';
import { type EvmAsset, locateEvmAsset } from './locateAsset';
import { slotOf } from './slotOf';
import type { AssetFields, CurrencyRates, MarketDataByChain, NativeCurrencies } from './types';

export type RateFields = AssetFields<'assetsPrice' | 'assetsInfo'> & {
  networkConfigurationsByChainId: NativeCurrencies;
};

const MONEY_FIELDS = [
  'price',
  'marketCap',
  'allTimeHigh',
  'allTimeLow',
  'totalVolume',
  'high1d',
  'low1d',
  'dilutedMarketCap',
] as const;

/** The price of each native coin by its symbol. If several chains have the same coin, the lowest chain id decides. */
export function toCurrencyRates(source: RateFields): CurrencyRates {
  const toSymbol = ({ chainId, info }: EvmAsset) =>
    source.networkConfigurationsByChainId[chainId]?.nativeCurrency ?? info.symbol;
  // Prefer the coin that really has this symbol: users can add a network with any coin symbol.
  const rank = (coin: EvmAsset) => (NATIVE_ASSETS[getChainIdOfAsset(coin.assetId)]?.symbol === toSymbol(coin) ? 0 : 1);
  const coins = listPricedAssets(source)
    .filter(({ asset }) => asset.kind === 'native')
    .sort(({ asset: one }, { asset: other }) => rank(one) - rank(other) || Number(one.chainId) - Number(other.chainId));
  const rates: CurrencyRates = {};
  for (const { asset, price } of coins) {
    rates[toSymbol(asset)] ??= {
      conversionRate: price.price,
      usdConversionRate: price.usdPrice ?? null,
      conversionDate: price.lastUpdated / 1000,
    };
  }
  return rates;
}

/** Prices in units of each chain's native coin. A chain whose coin has no rate has no records. */
export function toMarketData(
  source: RateFields,
  currencyRates: CurrencyRates = toCurrencyRates(source),
): MarketDataByChain {
  const marketData: MarketDataByChain = {};
  for (const { asset, price } of listPricedAssets(source)) {
    const { assetId, chainId, address: tokenAddress } = asset;
    const currency = source.networkConfigurationsByChainId[chainId]?.nativeCurrency ?? 'NATIVE';
    const rate = currencyRates[currency]?.conversionRate;
    if (!rate) continue;

    const { lastUpdated, usdPrice, assetPriceType, ...figures } = price;
    const record: MarketDataDetails = { ...figures, chainId, tokenAddress, assetId, currency };
    for (const field of MONEY_FIELDS) {
      const value = price[field];
      if (typeof value === 'number') record[field] = value / rate;
    }
    slotOf(marketData, chainId, {})[tokenAddress] = record;
  }
  return marketData;
}

function listPricedAssets(source: RateFields): { asset: EvmAsset; price: AssetPrice }[] {
  return keysOf(source.assetsPrice).flatMap((assetId) => {
    const asset = locateEvmAsset(assetId, source);
    const price = source.assetsPrice[assetId];
    return asset && price ? [{ asset, price }] : [];
  });
}
