/*
 * Turns an aggregated asset into the token shape that lists show. The raw balance is kept beside
 * its formatted text, and an asset without a fiat value gets no fiat text.
 */
import type { AggregatedAsset } from '@nembra/asset-views';
import { MULTICHAIN_NETWORK_DECIMAL_PLACES } from '@nembra/multichain-network-controller';
import { type CaipChainId, formatTokenQuantity } from '@nembra/primitives';
import { locale } from '~/locales/i18n';
import { getFormatters } from '../intl';
import type { RwaData, TokenI } from './types';

const NATIVE_COIN_LOGO = '../images/eth-logo-new.png';

export function assetToToken(asset: AggregatedAsset, aggregators: string[] = [], rwaData?: RwaData): TokenI {
  const { assetId, chainId, decimals, image, name, symbol, isNative, accountType, fiat } = asset;
  // Both conditions matter: a native coin outside EVM chains keeps its own image. A coin with
  // another symbol on an EVM chain gets the shared logo, but its `isETH` is false.
  const isEvmCoin = isNative && accountType.startsWith('eip155');
  return {
    address: assetId,
    aggregators,
    decimals,
    image,
    name,
    symbol,
    balanceUnformatted: asset.balance,
    balance: formatAssetAmount(asset.balance, chainId),
    balanceFiat: fiat && getFormatters().formatCurrencyWithMinThreshold(fiat.balance, fiat.currency),
    logo: isEvmCoin ? NATIVE_COIN_LOGO : image,
    isETH: isEvmCoin && symbol === 'ETH',
    isStaked: asset.isStaked ?? false,
    chainId,
    isNative,
    accountType,
    ticker: symbol,
    rwaData,
  };
}

/** An amount in whole units, formatted for lists, without its symbol. */
export function formatAssetAmount(amount: string, chainId: string): string {
  // The cast only satisfies the type; a chain id that is not in the table yields undefined.
  return formatTokenQuantity(amount, locale, MULTICHAIN_NETWORK_DECIMAL_PLACES[chainId as CaipChainId]);
}
