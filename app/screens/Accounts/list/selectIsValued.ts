import { selectAccountGroupById } from '~/selectors/accountTreeController';
import { selectBalanceStatus } from '~/selectors/assets/assetsState';
import { selectPricesUpdatedAt } from '~/selectors/assets/holdingsStatus';
import type { RootState } from '~/store/types';

/** Whether a group's balances and prices are loaded, so that a value of zero means that it is empty. */
export function selectIsValued(state: RootState, groupId: string): boolean {
  const accountIds = selectAccountGroupById(state, groupId)?.accounts ?? [];
  const isRead = accountIds.some((id) => Object.values(selectBalanceStatus(state)[id] ?? {}).includes('fresh'));
  return isRead && selectPricesUpdatedAt(state) !== undefined;
}
