import {
  type AssetIdsByAccount,
  isTronSpecialAsset,
  type MultichainBalance,
  type MultichainBalances,
  type MultichainConversionRates,
} from '@nembra/asset-views';
import { AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS } from '@nembra/multichain-network-controller';
import {
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  type InternalAccount,
  NATIVE_ASSETS,
  TrxScope,
  XlmScope,
} from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { createSelector, createStructuredSelector } from 'reselect';
import type { RootState } from '~/store/types';
import type { TokenI } from '~/util/assets';
import { selectAssetsBalance } from './assets/assetsState';
import * as views from './assets/views';
import { selectIsEvmNetworkSelected } from './multichainNetworkController';

export type NonEvmTokenRecord = Omit<TokenI, 'balance'> & {
  address: CaipAssetType;
  chainId: CaipChainId;
  /** Undefined if the account has no balance of it. */
  balance?: string;
  secondary?: string;
  string?: string;
  isStakeable?: boolean;
};

type Sources = ReturnType<typeof selectSources>;

export const selectMultichainAssetsRates = views.getMultichainAssetsRatesControllerConversionRates;

const selectSources = createStructuredSelector({
  balances: views.getMultiChainBalancesControllerBalances,
  accountsAssets: views.getMultiChainAssetsControllerAccountsAssets,
  metadata: views.getMultiChainAssetsControllerAssetsMetadata,
  rates: selectMultichainAssetsRates,
});

export const selectMultichainTokenListForAccountsAnyChain = createSelector(
  [selectSources, (_state: RootState, accounts: readonly InternalAccount[] | undefined) => accounts],
  (sources, accounts = []): NonEvmTokenRecord[] =>
    accounts.flatMap(({ id, type }) => listTokens(sources, id).map((token) => ({ ...token, accountType: type }))),
);

export const selectNonEvmTokensForAccountAndChain = createSelector(
  [
    selectSources,
    (_state: RootState, accountId: string | undefined) => accountId,
    (_state: RootState, _accountId: string | undefined, chainId: CaipChainId) => chainId,
  ],
  (sources, accountId, chainId) =>
    accountId ? listTokens(sources, accountId).filter((token) => token.chainId === chainId) : [],
);

/** Returns a copy of the map, with the accounts' tradable non-EVM tokens added once each. */
export function addNonEvmTokensByChain(
  state: RootState,
  tokensByChain: Record<string, TokenI[]>,
  accounts: readonly InternalAccount[],
): Record<string, TokenI[]> {
  const result = { ...tokensByChain };
  const seen = new Set<string>();
  for (const { secondary, string, isStakeable, ...token } of selectMultichainTokenListForAccountsAnyChain(
    state,
    accounts,
  )) {
    const key = `${token.chainId}:${token.address}`.toLowerCase();
    if (seen.has(key) || isTronSpecialAsset(token.address) || isTronOrStellarTestChain(token.chainId)) continue;
    seen.add(key);
    const record = { ...token, balance: token.balance ?? '0', isStaked: false };
    result[token.chainId] = [...(result[token.chainId] ?? []), record];
  }
  return result;
}

type AssetReference = { accountId?: string; assetId: CaipAssetType };

export const makeSelectNonEvmAssetById = () =>
  createSelector(
    [
      selectIsEvmNetworkSelected,
      selectSources,
      (_state: RootState, { accountId }: AssetReference) => accountId,
      (_state: RootState, { assetId }: AssetReference) => assetId,
    ],
    (isEvmSelected, sources, accountId, assetId): NonEvmTokenRecord | undefined => {
      if (isEvmSelected) return undefined;
      if (!accountId) throw new Error('Account ID is required to fetch asset.');
      return { ...toTokenRecord(sources, accountId, assetId), isStaked: false };
    },
  );

/** Native balances by account id. */
export const selectAccountsWithNativeBalanceByChainId = createSelector(
  [selectAssetsBalance, (_state: RootState, { chainId }: { chainId: CaipChainId }) => chainId],
  (assetsBalance, chainId): Record<string, { amount: string }> => {
    const assetId = NATIVE_ASSETS[chainId]?.assetId ?? getNativeAssetIdOf(chainId);
    return Object.fromEntries(
      Object.entries(assetsBalance).flatMap(([accountId, balances]) => {
        const balance = assetId && balances[assetId];
        return balance ? [[accountId, balance]] : [];
      }),
    );
  },
);

type MultichainAggregatedBalance = {
  totalNativeTokenBalance?: MultichainBalance;
  /** Undefined if none of the assets has a rate. */
  totalBalanceFiat?: number;
  tokenBalances: Record<CaipAssetType, MultichainBalance>;
  fiatBalances: Record<CaipAssetType, string>;
};

export function getMultichainNetworkAggregatedBalance(
  account: Pick<InternalAccount, 'id'>,
  balances: MultichainBalances,
  accountsAssets: AssetIdsByAccount,
  rates: MultichainConversionRates,
): MultichainAggregatedBalance {
  const result: MultichainAggregatedBalance = { tokenBalances: balances[account.id] ?? {}, fiatBalances: {} };
  let total: BigNumber | undefined;
  for (const assetId of accountsAssets[account.id] ?? []) {
    const balance = result.tokenBalances[assetId] ?? { amount: '0', unit: '' };
    const rate = rates[assetId]?.rate;
    const fiat = new BigNumber(balance.amount || 0).times(rate || 0);
    result.fiatBalances[assetId] = fiat.toFixed();
    if (assetId === getNativeAssetIdOf(getChainIdOfAsset(assetId))) result.totalNativeTokenBalance = balance;
    if (rate) total = fiat.plus(total ?? 0);
  }
  return { ...result, totalBalanceFiat: total?.toNumber() };
}

function listTokens(sources: Sources, accountId: string): NonEvmTokenRecord[] {
  return (sources.accountsAssets[accountId] ?? []).map((assetId) => {
    const token = toTokenRecord(sources, accountId, assetId);
    return { ...token, secondary: token.balanceFiat, string: '', isStakeable: false };
  });
}

function toTokenRecord(
  { balances, metadata, rates }: Sources,
  accountId: string,
  assetId: CaipAssetType,
): NonEvmTokenRecord {
  const { amount, unit = '' }: Partial<MultichainBalance> = balances[accountId]?.[assetId] ?? {};
  const { name = unit, symbol = unit, iconUrl, units } = metadata[assetId] ?? {};
  return {
    name,
    address: assetId,
    symbol,
    image: iconUrl,
    logo: iconUrl,
    decimals: units?.[0]?.decimals ?? 0,
    chainId: getChainIdOfAsset(assetId),
    isNative: assetId.includes('/slip44:'),
    balance: amount,
    balanceFiat: amount ? new BigNumber(amount).times(rates[assetId]?.rate || '0').toFixed() : undefined,
    aggregators: [],
    isETH: false,
    ticker: symbol,
  };
}

function getNativeAssetIdOf(chainId: CaipChainId) {
  return AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS[chainId]?.nativeCurrency as CaipAssetType | undefined;
}

function isTronOrStellarTestChain(chainId: CaipChainId): boolean {
  return /^(tron|stellar):/.test(chainId) && chainId !== TrxScope.Mainnet && chainId !== XlmScope.Pubnet;
}
