import {
  shouldIncludeNativeToken,
  toAccountsByChainId,
  toAllTokens,
  toCurrencyRates,
  toMarketData,
  toMultichainConversionRates,
  toTokenBalances,
} from '@nembra/asset-views';
import type { NetworkState } from '@nembra/network-controller';
import {
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  getChainIdOfAsset,
  getHexEvmChainId,
  type InternalAccount,
  keysOf,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import type {
  AccountAsset,
  AssetInfo,
  AssetsControllerState,
  BridgeExchangeRates,
  TransactionPayAssets,
} from './types';

type Networks = Pick<NetworkState, 'networkConfigurationsByChainId'>;

/** Returns undefined for a hidden asset, and for one without a balance or metadata. */
export function getAssetFromState(
  state: AssetsControllerState,
  accountId: string,
  assetId: CaipAssetType,
): AccountAsset | undefined {
  const balance = state.assetsBalance[accountId]?.[assetId];
  const metadata = state.assetsInfo[assetId];
  const chainId = getChainIdOfAsset(assetId);
  if (!balance || !metadata || state.assetPreferences[assetId]?.hidden) return undefined;
  if (shouldHideNativeToken(chainId, metadata)) return undefined;
  const price = state.assetsPrice[assetId] ?? { price: 0, lastUpdated: 0 };
  const fiatValue = new BigNumber(balance.amount || '0').times(price.price).toNumber();
  return { id: assetId, chainId, balance, metadata, price, fiatValue };
}

export function getAssetsFromState(
  state: AssetsControllerState,
  accountId: string,
  chainIds: readonly CaipChainId[],
): Record<CaipAssetType, AccountAsset> {
  const chains = new Set(chainIds);
  const assetIds = keysOf(state.assetsBalance[accountId]).filter((assetId) => chains.has(getChainIdOfAsset(assetId)));
  return getAssetsByIds(state, accountId, assetIds);
}

export function getAssetsByIds(
  state: AssetsControllerState,
  accountId: string,
  assetIds: readonly CaipAssetType[],
): Record<CaipAssetType, AccountAsset> {
  const assets = assetIds.flatMap((assetId) => getAssetFromState(state, accountId, assetId) ?? []);
  return Object.fromEntries(assets.map((asset) => [asset.id, asset]));
}

export function formatExchangeRatesForBridge(source: AssetsControllerState & Networks): BridgeExchangeRates {
  const currencyRates = toCurrencyRates(source);
  const conversionRates = entriesOf(toMultichainConversionRates(source)).map(
    ([assetId, { rate, conversionTime = 0 }]) => [assetId, { rate, conversionTime }],
  );
  return {
    currentCurrency: source.selectedCurrency,
    currencyRates,
    marketData: toMarketData(source, currencyRates),
    conversionRates: Object.fromEntries(conversionRates),
  };
}

export function formatStateForTransactionPay({
  accounts,
  ...source
}: AssetsControllerState & Networks & { accounts: InternalAccount[] }): TransactionPayAssets {
  const inLowerCase = accounts.map((account) => [account.id, { ...account, address: account.address.toLowerCase() }]);
  const holdings = { ...source, accounts: Object.fromEntries(inLowerCase) };
  const currencyRates = toCurrencyRates(source);
  return {
    tokenBalances: toTokenBalances(holdings),
    accountsByChainId: toAccountsByChainId(holdings),
    allTokens: toAllTokens(holdings),
    marketData: toMarketData(source, currencyRates),
    currencyRates,
  };
}

function shouldHideNativeToken(chainId: CaipChainId, { type }: AssetInfo): boolean {
  const hexChainId = type === 'native' && getHexEvmChainId(chainId);
  return Boolean(hexChainId && !shouldIncludeNativeToken(hexChainId));
}
