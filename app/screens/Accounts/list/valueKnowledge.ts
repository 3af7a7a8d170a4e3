import { isEvmAccountType, isNonEvmChainId, keysOf } from '@nembra/primitives';
import { selectInternalAccountsById } from '~/selectors/accountsController';
import { selectAccountGroupById } from '~/selectors/accountTreeController';
import { selectAssetsBalance, selectBalanceStatus } from '~/selectors/assets/assetsState';
import { selectPricesUpdatedAt, selectShownChainIds } from '~/selectors/assets/holdingsStatus';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';

/**
 * Whether all enabled networks have told the account's balances, now or in an earlier run. Other chains than EVM
 * networks are not awaited, as on the home.
 */
export function selectIsAccountRead(state: RootState, accountId: string): boolean {
  const account = selectInternalAccountsById(state)[accountId];
  if (!account || !isEvmAccountType(account.type)) return true;
  const status = selectBalanceStatus(state)[accountId] ?? {};
  const assetIds = keysOf(selectAssetsBalance(state)[accountId]);
  return selectShownChainIds(state).every(
    (chainId) =>
      isNonEvmChainId(chainId) ||
      isWalletAssetTestNetwork(chainId) ||
      status[chainId] !== undefined ||
      assetIds.some((assetId) => assetId.startsWith(`${chainId}/`)),
  );
}

/** Whether a group's value contains all of its accounts' networks, so that a part is not shown as the total. */
export function selectIsGroupRead(state: RootState, groupId: string): boolean {
  const accountIds = selectAccountGroupById(state, groupId)?.accounts ?? [];
  return accountIds.every((id) => selectIsAccountRead(state, id));
}

/** Whether a group's value can be shown. A value of zero needs loaded balances and prices: only then is it empty. */
export function selectIsValued(state: RootState, groupId: string, value: number): boolean {
  if (value > 0) return true;
  const accountIds = selectAccountGroupById(state, groupId)?.accounts ?? [];
  const isFresh = accountIds.some((id) => Object.values(selectBalanceStatus(state)[id] ?? {}).includes('fresh'));
  return isFresh && selectPricesUpdatedAt(state) !== undefined;
}
