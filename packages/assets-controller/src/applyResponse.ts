import {
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  getChainIdOfAsset,
  isEqualJson,
  isStakingContractAssetId,
  keysOf,
} from '@nembra/primitives';
import type { Draft } from 'immer';
import { distinct, haveSameItems } from './collections';
import type { DefaultTrackedAssets } from './DefaultTrackedAssets';
import { isListedToken } from './isListedToken';
import { isAliasOfCoin, isNativeAsset } from './NativeAssets';
import type { AssetBalance, AssetsControllerState, BalanceStatus, DataRequest, DataResponse } from './types';

type Balances = Record<CaipAssetType, AssetBalance>;

export const ZERO_BALANCE: AssetBalance = { amount: '0' };

/**
 * Writes a normalised response into the draft of `state`. Unchanged values keep their identity, so that a poll
 * without news causes no render and no disk write.
 */
export function applyResponse(
  draft: Draft<AssetsControllerState>,
  {
    state,
    response,
    defaults,
    hasAccount,
  }: {
    state: AssetsControllerState;
    response: DataResponse;
    defaults: DefaultTrackedAssets;
    hasAccount(id: string): boolean;
  },
): void {
  const { assetsBalance, completeChains, unreadBalances } = response;
  for (const accountId of distinct(
    [assetsBalance, completeChains, unreadBalances].flatMap((record) => keysOf<string>(record)),
  )) {
    // The account may have been removed before the response arrived.
    if (!hasAccount(accountId)) continue;
    const stored = state.assetsBalance[accountId] ?? {};
    const incoming = assetsBalance?.[accountId] ?? {};
    const namedChains = response.replaceCoveredChainBalances ? keysOf(incoming).map(getChainIdOfAsset) : [];
    const coveredChains = new Set([...namedChains, ...(completeChains?.[accountId] ?? [])]);
    const unread = unreadBalances?.[accountId] ?? [];
    const merged = mergeAccountBalances({
      unread,
      stored,
      incoming,
      coveredChains,
      defaults,
      keep: state.customAssets[accountId] ?? [],
    });
    if (!isEqualJson(stored, merged)) draft.assetsBalance[accountId] = merged;

    const wereStale = state.staleBalances[accountId] ?? [];
    const stale = distinct([...wereStale, ...unread]).filter(
      (assetId) => !incoming[assetId] && Number(merged[assetId]?.amount) > 0,
    );
    if (!haveSameItems(stale, wereStale)) draft.staleBalances[accountId] = stale;
  }
  for (const [assetId, info] of entriesOf(response.assetsInfo)) {
    const known = state.assetsInfo[assetId];
    // Two reads can load a new token's metadata at the same time. The one without listings must not mark the token as
    // unlisted again.
    if (known && isListedToken(known) && !isListedToken(info)) continue;
    if (!isEqualJson(known, info)) draft.assetsInfo[assetId] = info;
  }
  const assetsPrice = mergePrices(state, response);
  if (assetsPrice) draft.assetsPrice = assetsPrice;

  const isAnswered = (assetId: CaipAssetType) =>
    response.unpricedAssets?.includes(assetId) || (assetsPrice && assetsPrice[assetId] !== state.assetsPrice[assetId]);
  const stalePrices = distinct([...state.stalePrices, ...(response.unreadPrices ?? [])]).filter(
    (id) => !isAnswered(id),
  );
  if (!haveSameItems(stalePrices, state.stalePrices)) draft.stalePrices = stalePrices;
}

// Built outside of the draft and frozen: hundreds of single changes to a draft would take several frames.
function mergePrices(state: AssetsControllerState, response: DataResponse) {
  const currency = state.selectedCurrency;
  // After a change of the currency, a late response would show dollars as euros.
  const added = entriesOf(response.assetsPrice).filter(([, price]) => (price.currency ?? currency) === currency);
  const dropped = response.unpricedAssets?.filter((assetId) => state.assetsPrice[assetId]) ?? [];
  if (added.length === 0 && dropped.length === 0) return undefined;
  const merged = { ...state.assetsPrice };
  for (const [assetId, price] of added) merged[assetId] = Object.freeze({ ...price, currency });
  for (const assetId of dropped) delete merged[assetId];
  return Object.freeze(merged);
}

/** Records whether the read worked, for each account of a request and each of its chains. */
export function applyStatus(
  draft: Draft<AssetsControllerState>,
  {
    request,
    errors = {},
    hasAccount,
  }: { request: DataRequest; errors: DataResponse['errors']; hasAccount(id: string): boolean },
): void {
  for (const { account, supportedChains } of request.accountsWithSupportedChains) {
    if (!hasAccount(account.id)) continue;
    for (const chainId of supportedChains.filter((chain) => request.chainIds.includes(chain))) {
      const status: BalanceStatus = errors[chainId] === undefined ? 'fresh' : 'stale';
      draft.balanceStatus[account.id] ??= {};
      draft.balanceStatus[account.id]![chainId] = status;
    }
  }
}

/**
 * On the covered chains `incoming` is complete, and assets that it lacks are removed. Native coins and default tokens
 * stay listed with a zero balance. The assets to `keep` and staking positions keep their balances, since other
 * sources read those.
 */
export function mergeAccountBalances({
  stored,
  incoming,
  keep,
  unread = [],
  coveredChains,
  defaults,
}: {
  stored: Balances;
  incoming: Balances;
  keep: readonly CaipAssetType[];
  /** Assets that could not be read keep their balances. */
  unread?: readonly CaipAssetType[];
  coveredChains: ReadonlySet<CaipChainId>;
  defaults: DefaultTrackedAssets;
}): Balances {
  const merged: Balances = {};
  const chainsWithCoin = new Set(keysOf(incoming).filter(isNativeAsset).map(getChainIdOfAsset));
  for (const [assetId, balance] of entriesOf(stored)) {
    const chainId = getChainIdOfAsset(assetId);
    if (incoming[assetId]) merged[assetId] = balance;
    // A chain has one coin. Its id changes when the registry adds the chain, and it must not count twice.
    else if (isNativeAsset(assetId) && chainId.startsWith('eip155:') && chainsWithCoin.has(chainId)) continue;
    else if (!coveredChains.has(chainId) || unread.includes(assetId)) merged[assetId] = balance;
    else if (defaults.isAlwaysListed(assetId)) merged[assetId] = ZERO_BALANCE;
    else if (keep.includes(assetId) || isStakingContractAssetId(assetId)) merged[assetId] = balance;
  }
  for (const [assetId, { amount, leaving }] of entriesOf(incoming)) {
    const known = merged[assetId];
    if ((known?.amount === amount && known.leaving === leaving) || isAliasOfCoin(assetId)) continue;
    merged[assetId] = { amount, ...(leaving && { leaving }) };
  }
  return merged;
}
