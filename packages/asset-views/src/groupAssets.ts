/*
 * Builds the rows of an asset list, each with amount, metadata and, if a price is known, its value
 * in the user's currency. For each account of a group, `getAssetsByAccountGroup` lists either
 * coins and tokens (EVM) or multichain assets, sorts the rows by chain and merges them into the
 * group's record. Coins and tokens are valued through market records first and by a direct price
 * otherwise. Staked positions reuse the coin listing with another balance field. The state is only
 * read; `mergeAssets` changes just the target it is given.
 */
import type { Token } from '@nembra/asset-records';
import {
  entriesOf,
  getChainIdOfAsset,
  getNativeTokenAddress,
  type Hex,
  isEvmAccountType,
  toAssetId,
  toChecksumAddress,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { parseBalanceWithDecimals, stringifyBalanceWithDecimals, toWholeUnits } from './amounts';
import { getCoinPrice } from './getCoinPrice';
import { getFiatBalanceForEvmToken } from './getFiatBalanceForEvmToken';
import { shouldIncludeNativeToken } from './shouldIncludeNativeToken';
import { slotOf } from './slotOf';
import { getAccountsOfGroup } from './tree';
import type {
  AccountsByChainId,
  AccountsById,
  AccountsView,
  AccountTreeView,
  AggregatedAsset,
  AllIgnoredTokens,
  AllTokens,
  AssetFields,
  AssetIdsByAccount,
  AssetsByAccountGroup,
  AssetsByChain,
  CurrencyRates,
  MarketDataByChain,
  MultichainAssetsMetadata,
  MultichainBalances,
  MultichainConversionRates,
  NativeCurrencies,
  TokenBalances,
} from './types';
import { undoVaultRounding } from './undoVaultRounding';

export type AssetListState = AccountTreeView &
  AccountsView &
  AssetFields<'assetsPrice'> & {
    selectedAccountGroup: string;
    allTokens: AllTokens;
    allIgnoredTokens: AllIgnoredTokens;
    tokenBalances: TokenBalances;
    marketData: MarketDataByChain;
    assetsMetadata: MultichainAssetsMetadata;
    accountsAssets: AssetIdsByAccount;
    allIgnoredAssets: AssetIdsByAccount;
    balances: MultichainBalances;
    conversionRates: MultichainConversionRates;
    currencyRates: CurrencyRates;
    currentCurrency: string;
    networkConfigurationsByChainId: NativeCurrencies;
    /**
     * Keyed by checksummed account address, while `allTokens` and `tokenBalances` are read with
     * the address as the account holds it.
     */
    accountsByChainId: AccountsByChainId;
  };

type Account = AccountsById[string];

/** The assets of the selected group by chain, with the native coin first and without hidden ones. */
export function selectAssetsBySelectedAccountGroup(state: AssetListState): AssetsByChain {
  return getAssetsByAccountGroup(state, [state.selectedAccountGroup])[state.selectedAccountGroup] ?? {};
}

/**
 * Group ids must be distinct: a repeated id would append its assets a second time, because merging
 * doesn't look for duplicates.
 */
export function getAssetsByAccountGroup(state: AssetListState, groupIds: string[]): AssetsByAccountGroup {
  const groups: AssetsByAccountGroup = {};
  for (const groupId of groupIds) {
    for (const account of getAccountsOfGroup(state, state, groupId)) {
      // Coins are listed before tokens, and the later steps only append, which keeps an account's
      // coin ahead of its tokens on each chain.
      const assets = isEvmAccountType(account.type)
        ? [...listNativeCoins(state, account, 'balance'), ...listTokens(state, account)]
        : listMultichainAssets(state, account);
      mergeAssets(groups, { [groupId]: byChain(assets) });
    }
  }
  return groups;
}

export type StakedPosition = { chainId: AggregatedAsset['chainId']; accountId: string; stakedAsset: AggregatedAsset };

/** The staked balances of the selected group. `rawBalance` is what the pool tells, `balance` the amount to show. */
export function selectStakedPositions(state: AssetListState): StakedPosition[] {
  // `listNativeCoins` reports '0x0' where no stake is recorded, and the filter on `rawBalance`
  // removes those entries.
  return getAccountsOfGroup(state, state, state.selectedAccountGroup)
    .filter(({ type }) => isEvmAccountType(type))
    .flatMap((account) => listNativeCoins(state, account, 'stakedBalance'))
    .filter(({ rawBalance }) => rawBalance !== '0x0')
    .map((coin) => {
      // Only `balance` is corrected here; `rawBalance` and `fiat` still rest on the uncorrected
      // figure.
      const balance = stringifyBalanceWithDecimals(undoVaultRounding(BigInt(coin.rawBalance)), coin.decimals);
      return { chainId: coin.chainId, accountId: coin.accountId, stakedAsset: { ...coin, balance, isStaked: true } };
    });
}

/** Adds the source to the target, in place. */
export function mergeAssets(target: AssetsByAccountGroup, source: AssetsByAccountGroup): void {
  for (const [groupId, chains] of entriesOf(source)) {
    const group = slotOf(target, groupId, {});
    // The target gets its own lists, so the source's lists stay unchanged, but the asset objects
    // are shared between both.
    for (const [chainId, assets] of entriesOf(chains)) slotOf(group, chainId, []).push(...assets);
  }
}

/**
 * `field` picks the amount that becomes `rawBalance`. A chain without an entry for the account
 * gives no row, but an entry with a zero balance does.
 */
function listNativeCoins(
  state: AssetListState,
  account: Account,
  field: 'balance' | 'stakedBalance',
): AggregatedAsset[] {
  return entriesOf(state.accountsByChainId).flatMap(([chainId, balances]) => {
    const entry = balances[toChecksumAddress(account.address)];
    if (!entry || !shouldIncludeNativeToken(chainId)) return [];
    const symbol = state.networkConfigurationsByChainId[chainId]?.nativeCurrency || 'NATIVE';
    const address = toChecksumAddress(getNativeTokenAddress(chainId));
    const rawBalance = entry[field] || '0x0';
    const { marketData, currencyRates } = state;
    // The symbol isn't passed on, so a coin without a market record yields undefined here and is
    // valued by `getCoinPrice` instead.
    const fiat =
      getFiatBalanceForEvmToken(rawBalance, 18, marketData, currencyRates, chainId, address) ??
      valueCoin(getCoinPrice(chainId, state), rawBalance);
    const coin = { address, symbol, decimals: 18, name: symbol === 'ETH' ? 'Ethereum' : symbol };
    // `describe` sets `isNative` to false, so the override has to follow the spread.
    return [{ ...describe({ state, account, chainId, token: coin, rawBalance, fiat }), isNative: true }];
  });
}

/**
 * `getCoinPrice` returns 0 if it finds no price. The row then gets no `fiat`, rather than a value
 * of zero.
 */
const valueCoin = (price: number, rawBalance: Hex) =>
  price > 0 ? { balance: toWholeUnits(rawBalance, 18) * price, conversionRate: price } : undefined;

function listTokens(state: AssetListState, account: Account): AggregatedAsset[] {
  return entriesOf(state.allTokens).flatMap(([chainId, tokensByAccount]) => {
    const ignored = new Set(state.allIgnoredTokens[chainId]?.[account.address]);
    return (tokensByAccount[account.address] ?? [])
      .filter(({ address }) => !ignored.has(address))
      .map((token) => {
        const { address, decimals } = token;
        // A listed token without a balance still gets a row, with zero.
        const rawBalance = state.tokenBalances[account.address]?.[chainId]?.[address] ?? '0x0';
        const fiat =
          getFiatBalanceForEvmToken(rawBalance, decimals, state.marketData, state.currencyRates, chainId, address) ??
          valueByOwnPrice({ state, chainId, token, rawBalance });
        return describe({ state, account, chainId, token, rawBalance, fiat });
      });
  });
}

type Holding = { state: AssetListState; chainId: Hex; token: Token; rawBalance: Hex };

// Totals include a priced token on a chain whose coin has no price, so its row has to show the value too.
function valueByOwnPrice({ state, chainId, token, rawBalance }: Holding) {
  const assetId = toAssetId(token.address, toEvmCaipChainId(chainId));
  // This price is per token and needs no coin rate: 3 tokens at 5 are worth 15. `conversionRate`
  // is 0 because no coin rate took part.
  const record = assetId && state.assetsPrice[assetId];
  return record && { balance: toWholeUnits(rawBalance, token.decimals) * record.price, conversionRate: 0 };
}

/**
 * The `assetId` of an EVM row is just the token's address, which can occur on several chains, so
 * rows are told apart only together with `chainId`. A row without a known value has no `fiat` key
 * at all.
 */
function describe({
  state,
  account,
  chainId,
  token,
  rawBalance,
  fiat,
}: Holding & { account: Account; fiat?: { balance: number; conversionRate: number } }): AggregatedAsset {
  return {
    accountType: account.type,
    accountId: account.id,
    assetId: token.address,
    address: token.address,
    isNative: false,
    name: token.name ?? token.symbol,
    symbol: token.symbol,
    image: token.image ?? '',
    decimals: token.decimals,
    rawBalance,
    balance: stringifyBalanceWithDecimals(BigInt(rawBalance), token.decimals),
    ...(fiat && { fiat: { ...fiat, currency: state.currentCurrency } }),
    chainId,
  };
}

/**
 * The whole-unit amount is the source here and `rawBalance` is derived from it, the reverse of the
 * EVM rows. Assets without metadata are skipped, and those without a balance are listed with '0'.
 */
function listMultichainAssets(state: AssetListState, account: Account): AggregatedAsset[] {
  return (state.accountsAssets[account.id] ?? []).flatMap((assetId) => {
    const metadata = state.assetsMetadata[assetId];
    if (!metadata || state.allIgnoredAssets[account.id]?.includes(assetId)) return [];
    const decimals = metadata.units[0]?.decimals ?? 0;
    const balance = state.balances[account.id]?.[assetId]?.amount ?? '0';
    // A missing rate becomes NaN, so the product isn't finite and `fiat` is left out below. An
    // amount of '2.5' at a rate of '4' gives 10.
    const conversionRate = Number(state.conversionRates[assetId]?.rate);
    const fiat = { balance: Number(balance) * conversionRate, currency: state.currentCurrency, conversionRate };
    return {
      accountType: account.type,
      accountId: account.id,
      assetId,
      isNative: assetId.includes('/slip44:'),
      name: metadata.name,
      symbol: metadata.symbol,
      image: metadata.iconUrl ?? '',
      decimals,
      rawBalance: parseBalanceWithDecimals(balance, decimals),
      balance,
      ...(Number.isFinite(fiat.balance) && { fiat }),
      chainId: getChainIdOfAsset(assetId),
    };
  });
}

function byChain(assets: AggregatedAsset[]): AssetsByChain {
  const chains: AssetsByChain = {};
  for (const asset of assets) slotOf(chains, asset.chainId, []).push(asset);
  return chains;
}
