/*
 * Adds up what the assets of accounts are worth, for one group or for the groups of all wallets. A
 * wallet's total is the sum of its group totals, and a group's total comes from one pass over the
 * balances of the accounts that the tree lists for it. Each balance is multiplied by the price
 * from `getCountedPrice`, where 0 stands for an asset that is left out. The currency is only a
 * label here: prices are taken as they are stored, without conversion.
 */
import { type CaipAssetType, entriesOf, getChainIdOfAsset } from '@nembra/primitives';
import { getCoinPrice } from './getCoinPrice';
import { isChainEnabled, locateEvmAsset } from './locateAsset';
import { shouldIncludeNativeToken } from './shouldIncludeNativeToken';
import { getAccountIdsOfGroup, getZeroGroupBalance } from './tree';
import { getCoinOfStake, isTronSpecialAsset } from './tronResources';
import type { AccountTreeView, AllWalletsBalance, AssetFields, EnabledNetworkMap, GroupBalanceRecord } from './types';

export type BalanceFields = AssetFields<
  'assetsPrice' | 'selectedCurrency' | 'assetsBalance' | 'assetsInfo' | 'assetPreferences'
>;

export function calculateBalanceForAllWallets(
  state: BalanceFields,
  tree: AccountTreeView,
  networkMap: EnabledNetworkMap,
): AllWalletsBalance {
  const userCurrency = state.selectedCurrency ?? 'usd';
  const wallets = entriesOf(tree.accountTree.wallets).map(([walletId, wallet]) => {
    // Only the group id is passed on. The wallet is found again from the part before the slash, so
    // a group stored under another wallet's key would count as 0.
    const groups = Object.keys(wallet.groups).map((id) =>
      getUnifiedBalanceForAccountGroup(state, tree, id, networkMap),
    );
    return {
      walletId,
      userCurrency,
      totalBalanceInUserCurrency: groups.reduce((sum, group) => sum + group.totalBalanceInUserCurrency, 0),
      groups: Object.fromEntries(groups.map((group) => [group.groupId, group])),
    };
  });
  return { wallets: Object.fromEntries(wallets.map((wallet) => [wallet.walletId, wallet])), userCurrency };
}

export function getUnifiedBalanceForAccountGroup(
  state: BalanceFields,
  tree: AccountTreeView,
  groupId: string,
  networkMap: EnabledNetworkMap,
): GroupBalanceRecord {
  const { totalBalanceInFiat } = getAggregatedBalanceForAccount(state, getAccountIdsOfGroup(tree, groupId), networkMap);
  return {
    ...getZeroGroupBalance(groupId, state.selectedCurrency ?? 'usd'),
    totalBalanceInUserCurrency: totalBalanceInFiat,
  };
}

/**
 * The total value of the assets in the token list of these accounts, plus their staked TRX and what leaves a stake.
 * Hidden assets and those without metadata don't count.
 */
export function getAggregatedBalanceForAccount(
  state: BalanceFields,
  accountIds: readonly string[],
  networkMap: EnabledNetworkMap,
): { totalBalanceInFiat: number } {
  // Accounts aren't deduplicated: an id that occurs twice in the list is counted twice.
  let totalBalanceInFiat = 0;
  for (const accountId of accountIds) {
    for (const [assetId, { amount, leaving = '0' }] of entriesOf(state.assetsBalance[accountId])) {
      // What leaves a stake still belongs to the user: an amount of "1.5" with "0.5" leaving
      // counts as 2.
      const total = Number(amount) + Number(leaving);
      if (total === 0 || !isChainEnabled(networkMap, getChainIdOfAsset(assetId))) continue;
      // The fallback applies to the whole product. A text that isn't a number gives NaN, which
      // passes the zero check above and would otherwise turn the entire sum into NaN.
      totalBalanceInFiat += total * getCountedPrice(assetId, state) || 0;
    }
  }
  return { totalBalanceInFiat };
}

/** The price at which totals count an asset; 0 if they leave it out. */
export function getCountedPrice(id: CaipAssetType, state: BalanceFields): number {
  // A stake is judged as its coin: "tron:x/slip44:195-staked-for-energy" becomes
  // "tron:x/slip44:195", so the coin's metadata, hidden flag and price decide. Energy and
  // bandwidth aren't mapped, and the next check drops them.
  const assetId = getCoinOfStake(id) ?? id;
  if (!state.assetsInfo[assetId] || state.assetPreferences[assetId]?.hidden || isTronSpecialAsset(assetId)) return 0;
  const asset = locateEvmAsset(assetId, state);
  if (asset?.kind === 'native' && !shouldIncludeNativeToken(asset.chainId)) return 0;
  const ownPrice = state.assetsPrice[assetId]?.price;
  if (!asset || asset.kind === 'token') return ownPrice ?? 0;
  // A coin prefers its own price, but a missing price or one of 0 falls back to the chain's coin
  // price. The remaining kinds use the coin price even if they have their own.
  return (asset.kind === 'native' && ownPrice) || getCoinPrice(asset.chainId, state);
}
